#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <optional>
#include <span>

namespace tess {

class CharacterController;
class NavigationAgent;

// Finds the way of a bot: where to go now, and when to jump. The avatar moves itself; the agent is kept where its body is.
class ControllerMoveScript : public Component {
    COMPONENT(ControllerMoveScript, Component)

public:
    // One of these in each frame.
    void Stop();
    void WalkingFollowTarget(Vector3 target);    // on the way there
    void RandomMoveAgent();                      // from one of the places where avatars appear to the next
    void RandomMovement(Vector3 around);         // to and fro beside it
    void ToAvoid(Vector3 threat);
    void TranslateTo(Vector3 target);    // straight on
    // To a place far from all hunters. There it rests for a moment, unless one is at its heels.
    void Retreat(std::span<const Vector3> hunters, bool isChased);
    bool rests() const { return restsUntil_ > gameTime(); }

    void SetSpeed(float speed);
    void setInTheWay(bool isInTheWay);    // of others, who walk around it
    Vector3 moveDirection() const { return way_; }    // level, up to 1
    bool IsJump() const { return jumps_; }
    void Jump(float speed);    // off the ground, upwards

    // Where the way leads, so far ahead; none while it steps about.
    std::optional<Vector3> pointAhead(float distance) const;

    // A while in which it goes anywhere, since there is no way to where it wanted to go.
    void OnRandomMove();
    bool runsAnywhere() const;

    enum class Flag { Walk, Idle, Stuck };
    Flag CollisionAndStop() const { return held_; }    // how it gets on

protected:
    void created() override;

private:
    void walk();    // the agent's way
    Vector3 wayPastOthers() const;
    bool isAt(Vector3 place) const;
    void step(Vector3 wanted);
    bool isFree(Vector3 direction) const;
    void getUnstuck();
    void goOffTheMesh(Vector3 target);
    void escapeAlong(Vector3 wanted, const std::function<bool(Vector3)>& isFree);

    Ref<NavigationAgent> agent_;
    Ref<CharacterController> body_;
    Vector3 way_{0};
    bool jumps_ = false, follows_ = false;
    Vector3 goal_{0};    // of a wander
    float goalUntil_ = 0, _randomRunTime = 0;
    float restsUntil_ = 0;
    float nextPath_ = 0;
    Vector3 side_{0};    // where it steps to in a fight
    float sideUntil_ = 0;
    Vector3 detour_{0}, detourFrom_{0};    // around what is in the way of such a step
    float detourUntil_ = 0;
    Flag held_ = Flag::Idle;
    Vector3 heldAt_{0};
    float heldFor_ = 0;    // seconds
    Vector3 escape_{0};    // out of what holds it
    float escapeUntil_ = 0;
};

}
