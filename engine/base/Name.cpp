#include "engine/base/Name.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace tess {

namespace {

struct Names {
    std::mutex mutex;
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, uint32_t> ids{{"", 0}};
};

// Never destroyed, because static objects make and read names, too.
Names& names() {
    static Names& names = *new Names;
    return names;
}

}

Name::Name(std::string_view text) {
    if (text.empty()) return;
    Names& all = names();
    std::lock_guard lock(all.mutex);
    if (auto known = all.ids.find(text); known != all.ids.end()) {
        id_ = known->second;
        return;
    }
    id_ = static_cast<uint32_t>(all.texts.size());
    all.ids.emplace(all.texts.emplace_back(text), id_);
}

Name Name::find(std::string_view text) {
    Names& all = names();
    std::lock_guard lock(all.mutex);
    auto known = all.ids.find(text);
    Name name;
    if (known != all.ids.end()) name.id_ = known->second;
    return name;
}

const std::string& Name::text() const {
    Names& all = names();
    std::lock_guard lock(all.mutex);
    return all.texts[id_];
}

}
