#pragma once

#include "engine/wire/messages.h"

#include <map>

namespace tess::relay {

// Properties as they travel: the relay checks the values and otherwise leaves them as they are.
class PackedTable {
public:
    // Values of none delete their keys. Throws, with nothing changed, when there would be more from this user than is
    // allowed; so what he writes can't use up the room of others.
    void merge(const wire::Properties& changes, const std::string& userId);
    wire::Properties all() const;
    bool contains(const std::string& key) const { return entries_.contains(key); }
    wire::Properties only(const std::vector<std::string>& keys) const;

private:
    struct Entry {
        Bytes value;
        std::string userId;    // who wrote it last
    };
    std::map<std::string, Entry> entries_;
    std::map<std::string, size_t> bytes_;    // by user
};

}
