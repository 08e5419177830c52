#pragma once

#include "engine/base/Random.h"
#include "engine/base/maths.h"

#include <functional>
#include <optional>
#include <span>

// What a bot decides, from what it knows of the battle.
namespace tess::bots {

inline constexpr float farthestPrey = 50, farthestShot = 15;    // metres
inline constexpr float nearestFight = 10;                       // people with guns keep this distance
inline constexpr float armLength = 0.6f;                        // where a gun is of no use
inline constexpr float blowLength = 1.1f;                       // two bodies keep each other farther apart than an arm

// Somebody whom it may hunt.
struct Other {
    Vector3 position{0};
    bool isMate = false, dead = false;
    bool hides = false, panics = false;
    bool runsHere = false;    // the local player is never far for the bots of his client
    bool isSeen = false;
};
// The nearest one, of those in sight if there are any.
std::optional<size_t> choosePrey(Vector3 from, std::span<const Other> others);

// Whether eyes that look this way would notice somebody there: in front of them, or close enough to be heard.
bool notices(Vector3 eyes, Vector3 look, Vector3 other);

// Whoever is hunted goes where no hunter is, and never past one of them; none when there is no such place.
std::optional<size_t> chooseRefuge(Vector3 from, std::span<const Vector3> hunters, std::span<const Vector3> places, Random& dice);

enum class Move { wander, hunt, keepAway, circle, stand, flee, hide, fetchGun, escape, guard };
struct Fight {
    bool hasPrey = false;
    bool sees = false;       // the prey
    float distance = 0;      // to it
    bool isArmed = false;    // with more than a blade
    bool isZombie = false;
    bool avoids = false;    // it has decided to keep away for a while
    bool roams = false;     // it looks for others where they may be, not where they are

    // One of the people of an infection
    bool isHunted = false;    // zombies are about
    bool flees = false;       // from them
    bool seesGun = false;     // that it needs
    bool seesExit = false, isAtExit = false;
};
Move chooseMove(const Fight& fight);

// Who is hunted runs when he can't fight, or no longer.
bool isTimeToFlee(float distance, bool isArmed, float health);    // health: 1 is all of it

// A hand that follows what the eye wants, in degrees for this frame: fast for a large turn, never at once. Slow bots are less
// quick than people.
inline constexpr float quickHand = 9;    // a second
Vector2 turn(Vector2 now, Vector2 wanted, float frameTime, float quickness = quickHand);

// Where a middling player thinks that his prey is: late when it moves, rough at first, and never quite right.
class Aim {
public:
    void begin(Vector3 target, float distance, Random& dice);
    Vector3 follow(Vector3 target, float distance, float frameTime, Random& dice);

private:
    Vector3 seen_{0}, error_{0}, drift_{0};    // error_ goes to drift_, which is another place every now and then
    float driftLasts_ = 0;
};

// Off the wanted direction by as little as it takes to go on; none in a corner.
std::optional<Vector3> wayAround(Vector3 wanted, const std::function<bool(Vector3)>& isFree);

}
