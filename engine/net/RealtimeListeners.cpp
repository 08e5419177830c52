#include "engine/net/RealtimeListeners.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace tess {

void RealtimeListeners::add(Entry entry) {
    remove(*entry.listener);
    entry.sceneChange = sceneChanges();
    entries_.push_back(entry);
}

void RealtimeListeners::remove(RealtimeListener& listener) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.listener == &listener; });
}

void RealtimeListeners::removeOld() {
    std::erase_if(entries_, [](const Entry& entry) { return entry.sceneChange != sceneChanges(); });
}

void RealtimeListeners::tellAll(const std::function<void(RealtimeListener&)>& call) {
    std::erase_if(entries_, [](const Entry& entry) { return !entry.life; });
    const std::vector<Entry> told = entries_;
    for (const Entry& entry : told) {
        auto same = [&](const Entry& other) { return other.listener == entry.listener; };
        if (!entry.life || std::none_of(entries_.begin(), entries_.end(), same)) continue;
        try {
            call(*entry.listener);
        } catch (...) {
            if (Ref<Component> component = entry.life.as<Component>())
                logFailure(*component, "a realtime event");
            else
                logError("a realtime event: its listener failed");
        }
    }
}

}
