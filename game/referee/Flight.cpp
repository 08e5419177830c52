#include "game/referee/Flight.h"

#include "game/referee/delays.h"

#include <algorithm>
#include <utility>

namespace tess {

// The owner's records come before this call, and between two of them the fastest shell flies ten metres.
bool Flight::burst(const Way::Step& end, const Sight& isFree) {
    constexpr float betweenRecords = 10;
    if (middle_ || way.empty()) return false;
    const double late = end.late < delays::usualPause ? 0 : end.late;
    const float near = betweenRecords + fastest * static_cast<float>(late);
    if (way.distanceTo(end.place, end.time - delays::usualPause) > near) return false;
    way.add(end);
    if (!canBe(isFree)) return false;
    middle_ = end.place;
    return true;
}

// The owner's client tells the way, and a changed program could steer a thrown grenade. The copy of a stalled line flies its whole
// way at once, so `late` counts as time in the air. Falls are faster than any throw, and have no limit here.
bool Flight::canBe(const Sight& isFree) const {
    constexpr float beside = 2, bounce = 5, sunk = 0.4f;    // metres: beside the hand, around an edge between two records
    const auto& steps = way.steps();
    float flown = 0;
    double late = 0;
    for (size_t i = 1; i < steps.size(); ++i) {
        const Vector3 from = steps[i - 1].place, to = steps[i].place, step = to - from;
        late = std::max({late, steps[i - 1].late, steps[i].late});
        flown += glm::length(Vector3(step.x, std::max(step.y, 0.f), step.z));
        const double inTheAir = steps[i].time - steps.front().time + delays::usualPause + late;
        if (flown > beside + fastest * static_cast<float>(std::min(inTheAir, lasts))) return false;
        const bool isKnown = late < delays::usualPause;
        const auto isOpen = [&](Vector3 lift) {
            return leadsTo(from + lift, to + lift, glm::length(step) + bounce, isFree);
        };
        // A player who stands on a grenade presses it a little into the floor.
        if (isKnown && !isOpen(zero) && !isOpen(up * sunk)) return false;
    }
    return steps.back().time - steps.front().time < 2 * lasts + late;    // on a slow computer, its time passes slowly
}

std::shared_ptr<Flight> Flights::begin(Flight flight) {
    return all_.emplace_back(std::make_shared<Flight>(std::move(flight)));
}

// Hits arrive right after the burst, so a flight that has ended long ago can't cause any.
std::vector<std::shared_ptr<Flight>> Flights::of(int member, double now) {
    std::erase_if(
        all_, [now](const auto& each) { return each->way.empty() || each->way.last().time < now - delays::longestSilence; });
    std::vector<std::shared_ptr<Flight>> found;
    for (const auto& each : all_) {
        if (each->member == member) found.push_back(each);
    }
    return found;
}

}
