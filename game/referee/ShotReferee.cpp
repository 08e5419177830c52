/*
 * Checks a reported hit against the recorded ways of shooter and victim. One check compares their
 * distance with the reach, the other looks for a free line between places where each may have been
 * seen. Both give an empty text if some recorded place allows the hit.
 */
#include "game/referee/ShotReferee.h"

#include "engine/base/format.h"
#include "game/referee/delays.h"

#include <algorithm>
#include <array>

namespace tess {

std::string ShotReferee::objectionToPlace(float reach) const {
    if (shooter.hasJumped(now)) return "its shooter has just jumped across the map";
    // With a reach of 2 m and 0.5 s of delay this is 2 + 6 + 13 * 0.5 = 14.5 m. The shooter's way
    // must hold a step, since last() doesn't check.
    const float farthest = reach + delays::copyError + delays::fastestSprint * static_cast<float>(late);
    const float distance = victim.distanceTo(shooter.last().place, since);
    if (distance <= farthest) return "";
    return formatText("it is {0} m away and reaches {1} m", roundedToInt(distance), roundedToInt(farthest));
}

std::string ShotReferee::objectionToSight(float aroundVictim, const Sight& isFree) const {
    constexpr float eyes = 1.6f, knees = 0.4f, chest = 1.1f, stride = 1.5f;
    // The search is nested: every eye tried for the shooter starts a search through the victim's
    // places, and one free line to any of three heights ends both.
    const bool isSeen = mayBeSeen(shooter, now - delays::roundTrip - late, stride, isFree, [&](Vector3 eye) {
        return mayBeSeen(victim, since, aroundVictim, isFree, [&](Vector3 place) {
            return std::ranges::any_of(std::array{eyes, chest, knees},
                                       [&](float height) { return isFree(eye + up * eyes, place + up * height); });
        });
    });
    return isSeen ? "" : "there is a wall between them";
}

// Nearly all hits are honest, and the last place suits them. So the others are looked for one by one.
bool mayBeSeen(const Way& way, double since, float stride, const Sight& isFree, const std::function<bool(Vector3)>& suits) {
    constexpr size_t most = 16;    // three seconds of the own avatar's way, since a shot through a gap fits only one of them
    constexpr float runsOn = 0.5f, fastest = delays::fastestSprint * runsOn;    // seconds, metres
    const std::vector<Vector3> places = way.places(since);
    if (places.empty()) return false;
    const auto suitsBeside = [&](Vector3 from, Vector3 step) {
        // A copy can't stand beyond a wall, so the way aside must be free before the place counts.
        return isFree(from + up, from + up + step) && suits(from + step);
    };
    const Vector3 last = places.back();
    if (suits(last)) return true;
    for (int i = 0; i < 8; ++i) {
        if (suitsBeside(last, rotationAbout(up, static_cast<float>(i) * 45) * forward * stride)) return true;
    }
    // Rounded up, so that no more than 16 places are tried: 40 places give a pause of 3 and 14
    // tries.
    const size_t pause = (places.size() + most - 1) / most;
    for (size_t i = 0; i < places.size(); i += pause) {
        if (suits(places[i])) return true;
        if (i == 0) continue;
        // Twice a quarter of a second's way is the half second that a copy runs on. Steps of 6.5 m
        // or more are left out as too fast for a run.
        const Vector3 step = 2.f * (places[i] - places[i - 1]);    // records come four times a second
        const float length = glm::length(step);
        if (length > stride && length < fastest && suitsBeside(places[i], step)) return true;
    }
    return false;
}

}
