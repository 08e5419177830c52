#pragma once

#include "engine/wire/messages.h"

#include <map>

namespace tess::relay {

// Properties as they travel: the relay checks the values and otherwise leaves them as they are.
class PackedTable {
public:
    // Values of none delete their keys.
    void merge(const wire::Properties& changes);
    wire::Properties all() const;
    wire::Properties only(const std::vector<std::string>& keys) const;
    size_t bytes() const { return bytes_; }

private:
    std::map<std::string, Bytes> values_;
    size_t bytes_ = 0;
};

}
