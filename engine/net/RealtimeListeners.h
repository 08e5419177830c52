#pragma once

#include "engine/net/RealtimeListener.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace tess {

// Who is told of realtime events, inactive objects too. Those that are gone drop out by themselves.
class RealtimeListeners {
public:
    template<class T>
    void add(T& listener) {
        add({Ref<Referable>(listener), &listener});
    }
    void remove(RealtimeListener& listener);
    // These take the place of all others but those that were added since the last scene change: a screen doesn't push out
    // its neighbours that woke up before it.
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
