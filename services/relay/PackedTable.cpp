#include "services/relay/PackedTable.h"

#include "engine/wire/values.h"
#include "services/relay/Session.h"

namespace tess::relay {

void PackedTable::merge(const wire::Properties& changes, const std::string& userId) {
    auto size = [](const std::string& key, const Bytes& value) { return limits::eachProperty + key.size() + value.size(); };
    std::vector<bool> isGone;
    size_t bytes = bytes_[userId];
    for (const auto& [key, value] : changes) {
        isGone.push_back(readWholeValue(value).empty());
        if (!isGone.back()) bytes += size(key, value);
    }
    if (bytes > limits::properties) throw BrokenRule("too many properties");
    for (size_t i = 0; i < changes.size(); ++i) {
        const auto& [key, value] = changes[i];
        if (auto known = entries_.find(key); known != entries_.end()) {
            bytes_[known->second.userId] -= size(key, known->second.value);
            entries_.erase(known);
        }
        if (isGone[i]) continue;
        bytes_[userId] += size(key, value);
        entries_[key] = {value, userId};
    }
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
