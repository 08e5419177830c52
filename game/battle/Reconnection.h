#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tess {

class Battle;
class PlayerScript;

// The way back into the room after a lost connection, while the battle goes on for the others. Battle::isReconnecting tells
// everybody that this client is on that way.
class Reconnection : public Component, public RealtimeListener {
    COMPONENT(Reconnection, Component)

public:
    std::function<void()> whenBack;    // called when the client is in its room again

    // True from the lost connection until the client asks the room for what it has missed.
    bool isAway() const { return isAway_; }
    std::string whyLost() const;    // the reason for the player

    void remember(const std::vector<Ref<PlayerScript>>& avatars);    // writes Battle::lastLives, in each frame
    void ownAvatarSpawned(PlayerScript& avatar);

    // Called in each frame: puts off the end of the battle while this client lacks some news. Otherwise a stall or a cut in
    // the last seconds would leave players with different results.
    void waitForNews();

protected:
    void created() override;
    void destroyed() override;

    void disconnected() override;
    void roomJoined() override;
    void joinFailed(wire::Reason reason) override;

private:
    Routine comeBack();
    void enterAgain();
    void end();    // in the menu

    Ref<Battle> battle_;
    int _reconnectCnt = 0;    // tries since this client was in the room
    bool isAway_ = false;
    bool isMovingOn_ = false;            // the room has gone to another map meanwhile
    Vector2 lastView_{0};                // rotationX and rotationY of the own avatar
    int lastHealth_ = 0;                 // of the own avatar
    bool wasHidden_ = false;             // the own avatar, in a locker
    std::optional<wire::Reason> why_;    // empty when the connection broke
    std::optional<float> waitsSince_;    // for the end of the battle
};

}
