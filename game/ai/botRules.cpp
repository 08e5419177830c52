#include "game/ai/botRules.h"

#include <algorithm>
#include <limits>

namespace tess::bots {

std::optional<size_t> choosePrey(Vector3 from, std::span<const Other> others) {
    constexpr float farthestOfThisClient = 16;
    std::optional<size_t> chosen;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < others.size(); ++i) {
        const Other& other = others[i];
        if (other.isMate || other.dead || (other.hides && !other.panics)) continue;
        float distance = glm::distance(from, other.position);
        if (other.runsHere) distance = std::min(distance, farthestOfThisClient);
        if (distance > nearest || (distance > farthestPrey && !other.panics)) continue;
        nearest = distance;
        chosen = i;
    }
    return chosen;
}

Move chooseMove(const Fight& fight) {
    constexpr float armLength = 0.6f;
    if (!fight.hasPrey) return Move::wander;
    if (fight.distance < armLength) return Move::stand;
    if (fight.isZombie || !fight.isArmed || !fight.sees) return Move::hunt;
    if (fight.avoids || fight.distance < nearestFight) return Move::keepAway;
    return fight.distance < farthestShot ? Move::circle : Move::hunt;
}

Vector2 turn(Vector2 now, Vector2 wanted, float frameTime) {
    constexpr float ease = 9, fastest = 420;    // a second, degrees a second
    const Vector2 way(angleDifference(now.x, wanted.x), wanted.y - now.y);
    const float length = glm::length(way);
    if (length == 0) return way;
    return way * std::min(1 - std::exp(-ease * frameTime), fastest * frameTime / length);
}

std::optional<Vector3> wayAround(Vector3 wanted, const std::function<bool(Vector3)>& isFree) {
    for (float angle : {0.f, 35.f, -35.f, 70.f, -70.f, 110.f, -110.f, 150.f, -150.f}) {
        const Vector3 way = rotationAbout(up, angle) * wanted;
        if (isFree(way)) return way;
    }
    return {};
}

}
