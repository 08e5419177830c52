#include "services/relay/PackedTable.h"

#include "engine/wire/values.h"
#include "services/relay/Session.h"

namespace tess::relay {

void PackedTable::merge(const wire::Properties& changes, const std::string& userId) {
    std::map<std::string, Entry> changed = entries_;
    for (const auto& [key, value] : changes) {
        if (readWholeValue(value).empty())
            changed.erase(key);
        else
            changed[key] = {value, userId};
    }
    size_t bytes = 0;
    for (const auto& [key, entry] : changed) {
        if (entry.userId == userId) bytes += limits::eachProperty + key.size() + entry.value.size();
    }
    if (bytes > limits::properties) throw BrokenRule("too many properties");
    entries_ = std::move(changed);
}

wire::Properties PackedTable::all() const {
    wire::Properties properties;
    for (const auto& [key, entry] : entries_) properties.push_back({key, entry.value});
    return properties;
}

wire::Properties PackedTable::only(const std::vector<std::string>& keys) const {
    wire::Properties properties;
    for (const std::string& key : keys) {
        if (auto known = entries_.find(key); known != entries_.end()) properties.push_back({key, known->second.value});
    }
    return properties;
}

}
