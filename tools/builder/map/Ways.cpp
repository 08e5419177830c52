/*
 * Groups the spaces of a map into areas within which an avatar gets about without jumping, and
 * finds the areas it reaches from one by jumps and falls. Each space has two parts, an even number
 * for its ground and an odd one for the range that holds. The constructor joins the parts of
 * neighbouring spaces; leaving() then sends a flight from each part of an area through the spaces
 * and notes the first way to each area it reaches.
 */
#include "tools/builder/map/Ways.h"

#include <algorithm>
#include <cmath>

namespace tess::builder {

namespace {

constexpr float gravity = 15;                             // metres a second, each second
constexpr float fallen = gravity / 2 * Spaces::inCube;    // heights after one second
constexpr float unseen = 1e9f;
constexpr int step = 4;         // heights that one walks up and down
constexpr float grip = 1.5f;    // a body is round below, so it slides onto an edge that is this much higher

// Falling takes the square root of heights / 60, so 15 heights take half a second.
float secondsFor(float heights) { return std::sqrt(std::max(heights, 0.f) / fallen); }

}

// Time counts from the highest point and is negative on the way up. A flight with a highest of 15
// is at 0 both at −0.5 and at 0.5 seconds.
float Ways::Flight::height() const { return highest - fallen * time * time; }

Ways::Ways(const Spaces& spaces, Jumper jumper) : spaces_(spaces), jumper_(jumper), earliest_(spaces.all().size(), unseen) {
    findAreas();
    // Areas must be found first, as their count sets the size. The entry after the last area
    // stands for the outside.
    leftFor_.assign(parts_.size() + 1, -1);
}

std::vector<int> Ways::spacesOf(int area) const {
    std::vector<int> spaces;
    // A space is listed twice if both its ground and its hold belong to the area.
    for (const int part : parts_[size_t(area)]) spaces.push_back(part / 2);
    return spaces;
}

// Areas

int Ways::rootOf(int part) {
    while (areas_[size_t(part)] != part) part = areas_[size_t(part)] = areas_[size_t(areas_[size_t(part)])];
    return part;
}

// Each part points towards the root of its group, and rootOf() shortens the path as it goes. This
// works only until findAreas() replaces the pointers by area numbers.
void Ways::join(int part, int other) { areas_[size_t(rootOf(part))] = rootOf(other); }

void Ways::joinSpaces(int space, int other) {
    const Spaces::Space &here = spaces_[space], &there = spaces_[other];
    // A body passes only at heights that are free in both spaces.
    const int floor = std::max(here.low, there.low), ceiling = std::min(here.high, there.high);
    if (floor > ceiling) return;
    const bool stands = isOnGround(space), standsThere = isOnGround(other);
    if (stands && standsThere && std::abs(here.low - there.low) <= step) join(groundIn(space), groundIn(other));
    auto holdsAt = [&](const Spaces::Space& one, int height) {
        return one.holds() && height >= one.holdLow - step && height <= one.holdHigh;
    };
    // One gets from the ground into a hold that begins up to a step higher, and out of it onto
    // ground at any height within it.
    if (standsThere && holdsAt(here, there.low)) join(holdIn(space), groundIn(other));
    if (stands && holdsAt(there, here.low)) join(groundIn(space), holdIn(other));
    const int lowest = std::max({here.holdLow, there.holdLow, floor}),
              highest = std::min({here.holdHigh, there.holdHigh, ceiling});
    if (here.holds() && there.holds() && lowest <= highest) join(holdIn(space), holdIn(other));
}

void Ways::findAreas() {
    const int count = int(spaces_.all().size());
    for (int part = 0; part < count * 2; ++part) areas_.push_back(part);
    for (int space = 0; space < count; ++space) {
        const Spaces::Space& here = spaces_[space];
        // Two directions are enough, since joinSpaces() looks at a pair from both sides.
        for (const auto [x, z] : {std::pair(here.x + 1, here.z), std::pair(here.x, here.z + 1)}) {
            if (!spaces_.isInside(x, z)) continue;
            const Spaces::Range others = spaces_.over(x, z);
            for (int other = others.first; other < others.last; ++other) joinSpaces(space, other);
        }
    }
    std::vector<int> numbers(areas_.size(), -1);
    std::vector<int> areas(areas_.size(), -1);
    for (int part = 0; part < count * 2; ++part) {
        // Parts that do not exist keep −1. Without this test each of them would become an area of
        // its own.
        const bool isThere = part % 2 ? spaces_[part / 2].holds() : isOnGround(part / 2) && spaces_[part / 2].hasGround();
        if (!isThere) continue;
        int& number = numbers[size_t(rootOf(part))];
        if (number < 0) {
            number = int(parts_.size());
            parts_.emplace_back();
        }
        areas[size_t(part)] = number;
        parts_[size_t(number)].push_back(part);
    }
    areas_ = std::move(areas);
}

// Jumps and falls

Ways::Flight Ways::takeOff(int part) const {
    const Spaces::Space& space = spaces_[part / 2];
    const bool isHeld = part % 2;
    // Water with a leap of 7.5 lifts by 7.5² / 30 · 8 = 15 heights, and the flight starts 0.5
    // seconds before its highest point.
    const float leap = isHeld && space.leap != Spaces::asOneJumps ? space.leap : jumper_.leap;
    const float from = float(isHeld ? space.holdHigh + 1 : space.low);
    return {part / 2, part / 2, from + leap * leap / (2 * gravity) * Spaces::inCube, -leap / gravity};
}

// Higher flights go first. A lower flight that comes to the same space goes on only if it is earlier there.
std::vector<Ways::Way> Ways::leaving(int area) {
    from_ = area;
    found_.clear();
    // Marks the area as reached already, so that a flight back into it is no way. Marks are not
    // cleared afterwards, so each area should be asked for once.
    leftFor_[size_t(area)] = area;
    for (const int part : parts_[size_t(area)]) add(takeOff(part));
    for (size_t height = flights_.size(); height-- > 0;) {
        // Flights may be added to this same list meanwhile, hence the index and the copy. None
        // goes into a higher list, because a flight's highest point can only sink.
        for (size_t i = 0; i < flights_[height].size(); ++i) fly(Flight(flights_[height][i]));
        flights_[height].clear();
    }
    // Only the spaces that were touched are reset, which is cheaper than going over the whole map
    // for each area.
    for (const int space : flownThrough_) earliest_[size_t(space)] = unseen;
    flownThrough_.clear();
    return std::move(found_);
}

void Ways::add(const Flight& flight) {
    // Flights are sorted by whole heights only; those below zero share the first list.
    const auto height = size_t(std::max(flight.highest, 0.f));
    if (flights_.size() <= height) flights_.resize(height + 1);
    flights_[height].push_back(flight);
}

void Ways::fly(const Flight& flight) {
    float& earliest = earliest_[size_t(flight.space)];
    if (flight.time >= earliest) return;
    if (earliest == unseen) flownThrough_.push_back(flight.space);
    earliest = flight.time;
    land(flight);
    const Spaces::Space& here = spaces_[flight.space];
    const bool isCaught = here.holds() && flight.height() >= float(here.holdLow) && flight.height() <= float(here.holdHigh);
    // What holds the avatar ends its flight. The space it started from is left out, or no leap
    // could get away from there.
    if (isCaught && flight.space != flight.start) return;
    for (const auto [x, z] : {std::pair(here.x + 1, here.z), std::pair(here.x - 1, here.z), std::pair(here.x, here.z + 1),
                              std::pair(here.x, here.z - 1)}) {
        if (!spaces_.isInside(x, z)) {
            // Flying over the edge of the world counts as a way to the outside.
            arrive(outside, flight);
            continue;
        }
        const Spaces::Range others = spaces_.over(x, z);
        for (int other = others.first; other < others.last; ++other) pass(flight, other);
    }
}

// Continues a flight into the next space, as early as possible.
void Ways::pass(const Flight& flight, int other) {
    const Spaces::Space &here = spaces_[flight.space], &there = spaces_[other];
    // A flight that comes over a hold cannot pass beneath its surface, so the top of the hold
    // serves as the floor.
    const bool isOver = here.holds() && flight.space != flight.start && flight.highest > float(here.holdHigh);
    const float floor = float(std::max(isOver ? here.holdHigh : here.low, there.low)) - grip;
    const float ceiling = float(std::min(here.high, there.high));
    if (floor > ceiling || flight.highest < floor) return;
    // Places are half a metre apart, so at 5 metres a second this takes 0.1 seconds.
    Flight next{other, flight.start, flight.highest, flight.time + 0.5f / jumper_.speed};
    // Still rising and too low for the edge: the avatar waits in front of it until it is high
    // enough.
    if (next.time < 0 && next.height() < floor) next.time = -secondsFor(next.highest - floor);
    if (next.height() > ceiling) {
        if (next.highest > float(here.high)) {    // the ceiling stops the avatar
            next.highest = float(here.high);
            next.time = std::max(next.time, 0.f);
        }
        // Too high for the opening: it waits until it has fallen to the ceiling. If it falls below
        // the floor by then, the flight ends here; the small margin allows for rounding.
        next.time = std::max(next.time, secondsFor(next.highest - ceiling));
    }
    if (next.height() >= floor - 1e-3f) add(next);
}

void Ways::land(const Flight& flight) {
    const Spaces::Space& space = spaces_[flight.space];
    // On the way up it can still get to its highest point here, later only to where it is now.
    const float reach = flight.time < 0 ? flight.highest : flight.height();
    if (space.holds() && reach >= float(space.holdLow)) arrive(areaOfPart(holdIn(flight.space)), flight);
    if (!space.hasGround())
        arrive(outside, flight);
    else if (isOnGround(flight.space))
        arrive(areaOfPart(groundIn(flight.space)), flight);
}

void Ways::arrive(int area, const Flight& flight) {
    int& last = leftFor_[area == outside ? parts_.size() : size_t(area)];
    // Only the first arrival at an area is kept. As from_ differs for each area, old marks do not
    // count for a new one.
    if (std::exchange(last, from_) != from_) found_.push_back({area, flight.start, flight.space});
}

}
