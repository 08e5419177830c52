#include "game/ai/botRules.h"

#include <algorithm>
#include <limits>

namespace tess::bots {

std::optional<size_t> choosePrey(Vector3 from, std::span<const Other> others) {
    constexpr float farthestOfThisClient = 16, faithful = 0.75f, betrayed = 0.5f;
    std::optional<size_t> chosen;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < others.size(); ++i) {
        const Other& other = others[i];
        if (other.isMate || other.dead || (other.hides && !other.panics)) continue;
        const bool isFirstInSight = other.isSeen && chosen && !others[*chosen].isSeen;
        if (!other.isSeen && chosen && others[*chosen].isSeen) continue;
        float distance = glm::distance(from, other.position);
        if (other.runsHere) distance = std::min(distance, farthestOfThisClient);
        if (other.isChosen) distance *= faithful;
        if (other.panics) distance *= betrayed;
        if ((distance > nearest && !isFirstInSight) || (distance > farthestPrey && !other.panics)) continue;
        nearest = distance;
        chosen = i;
    }
    return chosen;
}

bool notices(Vector3 eyes, Vector3 look, Vector3 other) {
    constexpr float heard = 4, halfOfView = 60;
    return glm::distance(eyes, other) < heard || angleBetween(look, other - eyes) < halfOfView;
}

bool leadsPast(Vector3 from, Vector3 place, Vector3 hunter) {
    constexpr float past = 50;    // degrees
    return glm::distance(from, hunter) < glm::distance(from, place) && angleBetween(hunter - from, place - from) < past;
}

std::optional<size_t> chooseRefuge(Vector3 from, std::span<const Vector3> hunters, std::span<const Vector3> places,
                                   Random& dice) {
    constexpr float besideIt = 6;    // metres
    std::optional<size_t> chosen;
    float best = 0;
    for (size_t i = 0; i < places.size(); ++i) {
        const float way = glm::distance(from, places[i]);
        if (way < besideIt) continue;
        float safety = farthestPrey;
        for (Vector3 hunter : hunters) {
            safety = std::min(safety, glm::distance(hunter, places[i]));
            if (leadsPast(from, places[i], hunter)) safety = 0;
        }
        const float worth = safety - way / 3 + dice.between(0, 10);
        if (safety == 0 || worth <= best) continue;
        best = worth;
        chosen = i;
    }
    return chosen;
}

bool isTimeToFlee(float distance, bool isArmed, float health) {
    constexpr float tooClose = 3.5f, wounded = 0.4f;
    return !isArmed || distance < tooClose || (health < wounded && distance < nearestFight);
}

Move chooseMove(const Fight& fight) {
    if (fight.seesExit && !fight.isZombie) return Move::escape;
    if (fight.seesExit && fight.roams && !fight.sees) return fight.isAtExit ? Move::guard : Move::escape;
    if (fight.flees) return Move::flee;
    if (fight.seesGun) return Move::fetchGun;
    if (fight.isHunted && !fight.sees) return Move::hide;
    if (!fight.hasPrey) return Move::wander;
    if (fight.distance < (fight.sees && !fight.isArmed ? blowLength : armLength)) return Move::stand;
    if (!fight.sees && fight.roams) return Move::wander;
    if (fight.isZombie || !fight.isArmed || !fight.sees) return Move::hunt;
    if (fight.avoids) return Move::keepAway;
    return fight.distance < farthestShot ? Move::circle : Move::hunt;
}

Vector2 turn(Vector2 now, Vector2 wanted, float frameTime, float quickness) {
    constexpr float fastest = 420;    // degrees a second
    const Vector2 way(angleDifference(now.x, wanted.x), wanted.y - now.y);
    const float length = glm::length(way);
    if (length == 0) return way;
    return way * std::min(1 - std::exp(-std::min(quickness, quickHand) * frameTime), fastest * frameTime / length);
}

void Aim::begin(Vector3 target, float distance, Random& dice) {
    seen_ = target;
    error_ = dice.inSphere() * (0.4f + 0.1f * distance);
    driftLasts_ = 0;
}

Vector3 Aim::follow(Vector3 target, float distance, float frameTime, Random& dice) {
    constexpr float delay = 0.12f, settles = 0.25f;    // seconds
    seen_ += (target - seen_) * (1 - std::exp(-frameTime / delay));
    driftLasts_ -= frameTime;
    if (driftLasts_ <= 0) {
        drift_ = dice.inSphere() * (0.2f + 0.045f * distance);
        driftLasts_ = dice.between(0.2f, 0.6f);
    }
    error_ += (drift_ - error_) * (1 - std::exp(-frameTime / settles));
    return seen_ + error_;
}

std::optional<Vector3> wayAround(Vector3 wanted, const std::function<bool(Vector3)>& isFree) {
    for (float angle : {0.f, 35.f, -35.f, 70.f, -70.f, 110.f, -110.f, 150.f, -150.f}) {
        const Vector3 way = rotationAbout(up, angle) * wanted;
        if (isFree(way)) return way;
    }
    return {};
}

}
