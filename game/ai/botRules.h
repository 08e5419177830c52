#pragma once

#include "engine/base/Random.h"
#include "engine/base/maths.h"

#include <functional>
#include <optional>
#include <span>

// A bot's decisions, made from its knowledge of the battle.
namespace tess::bots {

inline constexpr float farthestPrey = 50, farthestShot = 15;    // metres
inline constexpr float nearestFight = 10;                       // humans with guns keep this distance
inline constexpr float armLength = 0.6f;                        // a gun is useless below this distance
inline constexpr float blowLength = 1.1f;    // bots with melee weapons stop here, since bodies can't get much closer

// A possible target of a bot.
struct Other {
    Vector3 position{0};
    bool isMate = false, dead = false;
    bool hides = false, panics = false;
    bool runsHere = false;    // on the bot's client, which counts such avatars as near enough
    bool isSeen = false;
    bool isChosen = false;    // the present target
};
// The nearest target in sight. If none is in sight, the nearest of all. The present target stays until another one is much
// nearer, or the bot would run to and fro between two of them.
std::optional<size_t> choosePrey(Vector3 from, std::span<const Other> others);

// True when eyes with this direction would notice somebody at `other`: in front of them, or near enough to be heard.
bool notices(Vector3 eyes, Vector3 look, Vector3 other);

// True when the way to this place leads past the hunter.
bool leadsPast(Vector3 from, Vector3 place, Vector3 hunter);
// Chooses a place without hunters whose way doesn't lead past one. Empty when there is no such place.
std::optional<size_t> chooseRefuge(Vector3 from, std::span<const Vector3> hunters, std::span<const Vector3> places,
                                   Random& dice);

enum class Move { wander, hunt, keepAway, circle, stand, flee, hide, fetchGun, escape, guard };
struct Fight {
    bool hasPrey = false;
    bool sees = false;       // the target is in sight
    float distance = 0;      // distance to the target
    bool isArmed = false;    // has a gun
    bool isZombie = false;
    bool avoids = false;    // has decided to back off for a while
    bool roams = false;     // looks for others without knowing where they are

    // A human in an infection
    bool isHunted = false;    // there are zombies
    bool flees = false;       // runs from the zombies
    bool seesGun = false;     // sees a gun that it needs
    bool seesExit = false, isAtExit = false;
};
Move chooseMove(const Fight& fight);

// A hunted bot runs away when it can't fight, or is too weak to fight on.
bool isTimeToFlee(float distance, bool isArmed, float health);    // health: 1 is full health

// The bot's turn in this frame, in degrees. Large turns are fast, but none is immediate. Slow bots turn more slowly than
// humans.
inline constexpr float quickHand = 9;    // share of the turn per second
Vector2 turn(Vector2 now, Vector2 wanted, float frameTime, float quickness = quickHand);

// The place at which an average player would aim: late for moving targets, rough at first, and never exact.
class Aim {
public:
    void begin(Vector3 target, float distance, Random& dice);
    Vector3 follow(Vector3 target, float distance, float frameTime, Random& dice);

private:
    Vector3 seen_{0}, error_{0}, drift_{0};    // error_ moves towards drift_, which changes now and then
    float driftLasts_ = 0;
};

// The free direction nearest to the wanted one; empty in a corner.
std::optional<Vector3> wayAround(Vector3 wanted, const std::function<bool(Vector3)>& isFree);

}
