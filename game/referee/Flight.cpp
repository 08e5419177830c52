#include "game/referee/Flight.h"

#include "game/referee/delays.h"

#include <algorithm>
#include <utility>

namespace tess {

bool Flight::burst(const Way::Step& end, const Sight& isFree) {
    if (middle_) return false;
    objection_ = objectionTo(end);
    if (!objection_.empty()) return false;
    way.add(end);
    objection_ = objectionToWay(isFree);
    if (objection_.empty()) middle_ = end.place;
    return middle_.has_value();
}

// The owner's records come before the burst, and it flies on between two of them.
std::string Flight::objectionTo(const Way::Step& end) const {
    constexpr float betweenRecords = 0.5f;    // seconds, on an ordinary line
    if (way.empty()) return "nobody has seen it fly";
    const double late = end.late < delays::usualPause ? 0 : end.late;
    const float near = fastest * (betweenRecords + static_cast<float>(late));
    return way.distanceTo(end.place, end.time - delays::usualPause) > near ? "it can't burst so far from its way" : "";
}

// The owner's client tells the way, and a changed program could steer a thrown grenade. The copy of a stalled line flies its whole
// way at once, so `late` counts as time in the air. Falls are faster than any throw, and have no limit here.
std::string Flight::objectionToWay(const Sight& isFree) const {
    constexpr float beside = 2, bounce = 5, sunk = 0.4f;    // metres: beside the hand, around an edge between two records
    const auto& steps = way.steps();
    float flown = 0;
    double late = 0;
    for (size_t i = 1; i < steps.size(); ++i) {
        const Vector3 from = steps[i - 1].place, to = steps[i].place, step = to - from;
        late = std::max({late, steps[i - 1].late, steps[i].late});
        flown += glm::length(Vector3(step.x, std::max(step.y, 0.f), step.z));
        const double inTheAir = steps[i].time - steps.front().time + delays::usualPause + late;
        if (flown > beside + fastest * static_cast<float>(std::min(inTheAir, lasts))) return "it flies too fast";
        const bool isKnown = late < delays::usualPause;
        const auto isOpen = [&](Vector3 lift) {
            return leadsTo(from + lift, to + lift, glm::length(step) + bounce, isFree);
        };
        // A player who stands on a grenade presses it a little into the floor.
        if (isKnown && !isOpen(zero) && !isOpen(up * sunk)) return "it flies through a wall";
    }
    const bool isOver =
        steps.back().time - steps.front().time >= 2 * lasts + late;    // on a slow computer, its time passes slowly
    return isOver ? "it flies too long" : "";
}

std::shared_ptr<Flight> Flights::begin(Flight flight) {
    return all_.emplace_back(std::make_shared<Flight>(std::move(flight)));
}

// Only the client that runs a grenade moves it, so the bursts of other members don't push it.
void Flights::pushedBy(const Flight& burst) {
    constexpr float push = 50;    // metres a second
    const Way::Step& end = burst.way.last();
    for (const auto& each : all_) {
        const bool isThere = each->member == burst.member && !each->middle() && !each->way.empty();
        const float reach = burst.radius + delays::copyError;
        if (isThere && each->way.distanceTo(end.place, end.time - delays::usualPause) < reach) each->fastest += push;
    }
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
