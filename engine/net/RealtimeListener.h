#pragma once

#include "engine/base/Value.h"
#include "engine/wire/Reason.h"

namespace tess {

class NetworkPlayer;

// Hears the events of `Realtime`. They are delivered between frames, in the order in which they happened.
class RealtimeListener {
public:
    virtual ~RealtimeListener() = default;

    virtual void connected() {}
    virtual void authenticationFailed(wire::Reason) {}
    virtual void connectionFailed(int /*cause*/) {}    // a ConnectionEnd; disconnected() follows
    virtual void disconnected() {}                     // once for each failed attempt and each lost connection

    virtual void roomListReceived() {}
    virtual void roomListUpdated() {}
    virtual void friendsFound() {}

    virtual void roomCreated() {}    // by this client; roomJoined() follows
    virtual void createFailed(wire::Reason) {}
    virtual void roomJoined() {}
    virtual void joinFailed(wire::Reason) {}
    virtual void roomLeft() {}

    virtual void playerJoined(NetworkPlayer&) {}
    virtual void playerLeft(NetworkPlayer&) {}
    // `changes` holds the written keys only; a deleted key has an empty value.
    virtual void playerChanged(NetworkPlayer&, const Table& /*changes*/) {}
    virtual void roomChanged(const Table& /*changes*/, const Ref<NetworkPlayer>& /*writer, none when he has left*/) {}
    virtual void masterSwitched(NetworkPlayer& /*master*/) {}
};

}
