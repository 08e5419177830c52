#include "services/relay/PackedTable.h"

#include "engine/wire/values.h"

namespace tess::relay {

void PackedTable::merge(const wire::Properties& changes) {
    for (const auto& [key, value] : changes) {
        bool deleted = readWholeValue(value).empty();
        auto known = values_.find(key);
        if (known != values_.end()) {
            bytes_ -= key.size() + known->second.size();
            values_.erase(known);
        }
        if (deleted) continue;
        bytes_ += key.size() + value.size();
        values_.emplace(key, value);
    }
}

wire::Properties PackedTable::all() const {
    wire::Properties properties;
    for (const auto& [key, value] : values_) properties.push_back({key, value});
    return properties;
}

wire::Properties PackedTable::only(const std::vector<std::string>& keys) const {
    wire::Properties properties;
    for (const std::string& key : keys) {
        if (auto known = values_.find(key); known != values_.end()) properties.push_back({key, known->second});
    }
    return properties;
}

}
