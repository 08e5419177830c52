#pragma once

#include "engine/base/maths.h"

#include <optional>
#include <span>

// A monster's decisions and the cost of a hit, from plain values.
namespace tess::monsters {

// A possible prey.
struct Prey {
    Vector3 position{0};
    bool isLiving = true;
    bool isMate = false;
};

struct Senses {
    Vector3 position{0}, forward = tess::forward;
    bool isAngry = false;    // knows where all avatars are
    float sight = 50;        // metres that a calm monster sees
    float angle = 60;        // degrees to either side
};
std::optional<size_t> choosePrey(const Senses& senses, std::span<const Prey> all);    // the nearest one

// The part of the monster that a hit has met.
enum class HitArea { anywhere, head, left, right };
HitArea areaOf(Vector3 position, Vector3 forward, Vector3 hit);    // which side

struct Toughness {
    float head = 4, body = 0.2f;    // factors for the damage
};
int damageAt(HitArea area, int damage, const Toughness& toughness);

// A helper's points for a kill.
int pointsForShare(float damage, int maxHealth, int points);

}
