#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <optional>
#include <span>

namespace tess {

class CharacterController;
class NavigationAgent;

// Finds a bot's way: its direction, and when to jump. The avatar moves itself, and the agent follows its position.
class ControllerMoveScript : public Component {
    COMPONENT(ControllerMoveScript, Component)

public:
    // Call one of these in each frame.
    void Stop();
    void WalkingFollowTarget(Vector3 target);    // walks to the target on the navigation mesh
    void RandomMoveAgent();                      // walks from one spawn place to another
    void RandomMovement(Vector3 around);         // walks to and fro beside the place
    void Guard(Vector3 place);                   // stands beside the place, now on one side and then on another
    void ToAvoid(Vector3 threat);
    void TranslateTo(Vector3 target);    // walks straight to the target
    // Walks to a place far from all hunters, and rests there for a moment unless a hunter is close.
    void Retreat(std::span<const Vector3> hunters, bool isChased);
    bool rests() const { return restsUntil_ > gameTime(); }
    float outlook() const { return outlook_; }    // the yaw from which a resting bot sees most

    void goAround(Vector3 hinge, Vector3 middle);    // steps around the free edge of a door's leaf

    void SetSpeed(float speed);
    void setInTheWay(bool isInTheWay);                // other agents then walk around this one
    Vector3 moveDirection() const { return way_; }    // horizontal, with a length of up to 1
    bool IsJump() const { return jumps_; }
    void Jump(float speed);    // jumps from the ground

    // The point of the way at this distance ahead; empty during steps without the agent.
    std::optional<Vector3> pointAhead(float distance) const;

    // Lets the bot run anywhere for a while, because no way leads to its goal.
    void OnRandomMove();
    bool runsAnywhere() const;

    enum class Flag { Walk, Idle, Stuck };
    Flag CollisionAndStop() const { return held_; }    // whether the bot moves on or is stuck

protected:
    void created() override;

private:
    void walk();    // follows the agent's way
    Vector3 wayPastOthers() const;
    bool isAt(Vector3 place) const;
    void step(Vector3 wanted);
    bool isFree(Vector3 direction) const;
    void getUnstuck();
    void goOffTheMesh(Vector3 target);
    void rest(float seconds);
    Vector3 otherSideOf(Vector3 place) const;
    void escapeAlong(Vector3 wanted, const std::function<bool(Vector3)>& isFree);

    Ref<NavigationAgent> agent_;
    Ref<CharacterController> body_;
    Vector3 way_{0};
    bool jumps_ = false, follows_ = false;
    Vector3 goal_{0};    // goal of a wander
    float goalUntil_ = 0, _randomRunTime = 0;
    float restsUntil_ = 0, outlook_ = 0, nextRefuge_ = 0;
    float nextPath_ = 0;
    Vector3 side_{0};    // direction of a step in a fight
    float sideUntil_ = 0;
    Vector3 detour_{0}, detourFrom_{0};    // way around an obstacle in a fight
    float detourUntil_ = 0;
    Flag held_ = Flag::Idle;
    Vector3 heldAt_{0};
    float heldFor_ = 0;    // seconds for which the bot has been stuck
    Vector3 escape_{0};    // direction that frees a stuck bot
    float escapeUntil_ = 0;
    Vector3 leftMeshAt_{0};    // where the bot last tried to get off the mesh
};

}
