#pragma once

#include "engine/wire/messages.h"

#include <map>

namespace tess::relay {

// Properties whose values stay packed. The relay only checks their form.
class PackedTable {
public:
    // A value of none deletes its key. Throws without changing anything when this user would exceed his limit. The limit is
    // his own, so he can't use up the space of others.
    void merge(const wire::Properties& changes, const std::string& userId);
    wire::Properties all() const;
    bool contains(const std::string& key) const { return entries_.contains(key); }
    wire::Properties only(const std::vector<std::string>& keys) const;

private:
    struct Entry {
        Bytes value;
        std::string userId;    // the last writer
    };
    std::map<std::string, Entry> entries_;
    std::map<std::string, size_t> bytes_;    // by user
};

}
