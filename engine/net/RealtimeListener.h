#pragma once

#include "engine/base/Value.h"

namespace tess {

class NetworkPlayer;

// What the realtime service has to say. Each call stands between two frames, in the order in which things happened.
class RealtimeListener {
public:
    virtual ~RealtimeListener() = default;

    virtual void connected() {}
    virtual void authenticationFailed(const std::string& /*reason*/) {}
    virtual void connectionFailed(int /*cause*/) {}    // see ConnectionEnd; disconnected() follows
    virtual void disconnected() {}                     // once for each attempt and each lost connection

    virtual void roomListReceived() {}
    virtual void roomListUpdated() {}
    virtual void friendsFound() {}

    virtual void roomCreated() {}    // by this client; roomJoined() follows
    virtual void createFailed(const std::string& /*reason*/) {}
    virtual void roomJoined() {}
    virtual void joinFailed(const std::string& /*reason*/) {}
    virtual void roomLeft() {}

    virtual void playerJoined(NetworkPlayer&) {}
    virtual void playerLeft(NetworkPlayer&) {}
    // With exactly what was written; deleted keys have an empty value.
    virtual void playerChanged(NetworkPlayer&, const Table& /*changes*/) {}
    virtual void roomChanged(const Table& /*changes*/, const Ref<NetworkPlayer>& /*writer, none when he has left*/) {}
    virtual void masterSwitched(NetworkPlayer& /*master*/) {}
};

}
