#pragma once

#include "engine/base/maths.h"

#include <functional>
#include <optional>
#include <span>

// What a bot decides, from what it knows of the battle.
namespace tess::bots {

inline constexpr float farthestPrey = 50, farthestShot = 15;    // metres
inline constexpr float nearestFight = 10;                       // people with guns keep this distance

// Somebody whom it may hunt.
struct Other {
    Vector3 position{0};
    bool isMate = false, dead = false;
    bool hides = false, panics = false;
    bool runsHere = false;    // the local player is never far for the bots of his client
};
std::optional<size_t> choosePrey(Vector3 from, std::span<const Other> others);

enum class Move { wander, hunt, keepAway, circle, stand };
struct Fight {
    bool hasPrey = false;
    bool sees = false;       // the prey
    float distance = 0;      // to it
    bool isArmed = false;    // with more than a blade
    bool isZombie = false;
    bool avoids = false;    // it has decided to keep away for a while
};
Move chooseMove(const Fight& fight);

// A hand that follows what the eye wants, in degrees for this frame: fast for a large turn, never at once.
Vector2 turn(Vector2 now, Vector2 wanted, float frameTime);

// Off the wanted direction by as little as it takes to go on; none in a corner.
std::optional<Vector3> wayAround(Vector3 wanted, const std::function<bool(Vector3)>& isFree);

}
