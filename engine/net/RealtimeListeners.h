#pragma once

#include "engine/net/RealtimeListener.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace tess {

// The listeners of `Realtime`, those on inactive objects too. Destroyed ones drop out by themselves.
class RealtimeListeners {
public:
    template<class T>
    void add(T& listener) {
        add({Ref<Referable>(listener), &listener});
    }
    void remove(RealtimeListener& listener);
    // The given listeners take the place of all others that were added before the last scene change. Listeners of the same
    // scene stay, whichever of them wakes up first.
    template<class... T>
    void replace(T&... listeners) {
        removeOld();
        (add(listeners), ...);
    }

    template<class... Parameters, class... Arguments>
    void tell(void (RealtimeListener::*callback)(Parameters...), Arguments&&... arguments) {
        tellAll([&](RealtimeListener& listener) { (listener.*callback)(arguments...); });
    }

private:
    struct Entry {
        Ref<Referable> life;
        RealtimeListener* listener;
        int sceneChange = 0;
    };
    void add(Entry entry);
    void removeOld();
    void tellAll(const std::function<void(RealtimeListener&)>& call);

    std::vector<Entry> entries_;
};

}
