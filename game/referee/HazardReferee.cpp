#include "game/referee/HazardReferee.h"

#include "game/referee/delays.h"

#include <algorithm>
#include <array>

namespace tess {

namespace {

// No call tells where a rocket bursts. When a stalled line brings its shot and its hit together, the burst lies ahead of the copy.
std::vector<Vector3> placesOf(const Flight& rocket, double late, const Sight& reaches) {
    std::vector<Vector3> places = rocket.way.places(0);
    if (places.empty()) return places;
    const Vector3 last = places.back();
    constexpr double pause = 0.1;    // seconds between two places
    for (double ahead = pause; ahead < delays::usualPause + late; ahead += pause) {
        const Vector3 place = last + rocket.velocity * static_cast<float>(ahead);
        if (!reaches(last, place)) break;
        places.push_back(place);
    }
    return places;
}

}

bool HazardReferee::isHit(const std::vector<Vector3>& middles, float reach, bool isStoppedByWalls) const {
    if (victim.empty()) return true;    // an avatar that has just appeared may stand anywhere
    constexpr float stride = 1.5f;
    const Sight isFree = [&](Vector3 from, Vector3 to) { return !isStoppedByWalls || reaches(from, to); };
    const auto isBare = [&](Vector3 middle, Vector3 feet) {    // one part of the body is enough
        constexpr std::array heights{0.95f, 1.65f, 0.3f};
        return std::ranges::any_of(heights, [&](float height) { return isFree(middle, feet + up * height); });
    };
    // The owner's client keeps copies for some seconds after their last records, and nobody else notices when only the way to that
    // client stalls.
    const double seenSince = since - delays::roundTrip;
    return mayBeSeen(victim, seenSince, stride, isFree, [&](Vector3 place) {
        return std::ranges::any_of(
            middles, [&](Vector3 middle) { return glm::distance(place, middle) < reach && isBare(middle, place); });
    });
}

std::string HazardReferee::objectionToBlast(const Flight& flight) const {
    const bool isRocket = flight.velocity != zero;
    if (!isRocket && !flight.middle()) return flight.objection();
    const std::vector<Vector3> middles = isRocket ? placesOf(flight, late, reaches) : std::vector{*flight.middle()};
    const bool isPossible = isHit(middles, flight.radius + delays::copyError, flight.isStoppedByWalls);
    return isPossible ? "" : "it has burst elsewhere, or behind a wall";
}

std::string HazardReferee::objectionToHarm(const Hazard::Harm& harm, Vector3 place, int damage) const {
    if (damage > harm.damage + 1) return "it doesn't hurt so much";
    if (harm.armedIn > std::max(late, delays::usualPause)) return "it isn't armed yet";
    const float moved = harm.speed * static_cast<float>(std::max(late, delays::usualPause));
    const float reach = harm.reach + delays::copyError + moved;
    const bool isPossible = isHit({place, place + up}, reach, harm.isStoppedByWalls);
    return isPossible ? "" : "it is out of reach, or behind a wall";
}

}
