#include "tools/builder/map/reach.h"

#include "tools/builder/Recipe.h"
#include "tools/builder/map/Furniture.h"
#include "tools/builder/map/Ways.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace tess::builder {

namespace {

// The weakest and the strongest jumps of all characters, and the strongest one with all cards that help.
struct Jumpers {
    explicit Jumpers(Source& source);
    Ways::Jumper weakest{100, 7.4f}, strongest{0, 9.6f}, equipped{0, 0};
};

Jumpers::Jumpers(Source& source) {
    auto visit = [&](const char* folder, auto look) {
        for (const std::string& path : source.list(folder, "xml")) {
            pugi::xml_document document;
            document.load_string(source.read(path).c_str());
            look(document.document_element());
        }
    };
    visit("data/characters", [&](const pugi::xml_node& character) {
        std::istringstream leaps(character.attribute("jump").value()), speeds(character.attribute("speed").value());
        for (float leap; leaps >> leap;) {
            weakest.leap = std::min(weakest.leap, leap);
            strongest.leap = std::max(strongest.leap, leap);
        }
        for (float speed; speeds >> speed;) equipped.speed = std::max(equipped.speed, speed);
    });
    equipped.leap = strongest.leap;
    float jumps = 1;
    visit("data/cards", [&](const pugi::xml_node& card) {
        for (const pugi::xml_node& effect : card.children("effects")) {
            const std::string_view buff = effect.attribute("Buff").value();
            if (buff == "AddJump") equipped.leap += effect.attribute("finishVallue").as_float();
            if (buff == "AddSpeed") equipped.speed += effect.attribute("finishVallue").as_float();
            if (buff == "JumpTime") jumps = 2;    // the second jump is off a wall, which doubles the height
        }
    });
    equipped.leap *= std::sqrt(jumps);
}

// The areas that an avatar reaches from some spaces.
class Journey {
public:
    Journey(const Spaces& spaces, const Ways::Jumper& jumper, const std::vector<int>& starts);

    std::vector<int> spaces() const;
    bool reaches(int space) const { return isReached_[size_t(ways_.areaOf(space))]; }

    // A way as a list of spaces: those from which the avatar jumps, and the last one that it reaches.
    using Trail = std::vector<int>;
    Trail toTrap(const std::vector<int>& goals) const;    // to a space without a way to a goal; empty when there is none
    Trail toRim() const { return toRim_; }                // of the world

private:
    Trail trailTo(int space) const;

    Ways ways_;
    std::vector<int> reached_;    // areas
    std::vector<bool> isReached_;
    std::vector<std::vector<int>> sources_;    // by area: those from which one gets there
    std::vector<int> jumps_;                   // by area: where the first jump to it begins, −1 for none
    Trail toRim_;
};

Journey::Journey(const Spaces& spaces, const Ways::Jumper& jumper, const std::vector<int>& starts)
    : ways_(spaces, jumper),
      isReached_(size_t(ways_.areaCount())),
      sources_(isReached_.size()),
      jumps_(isReached_.size(), -1) {
    auto reach = [&](int area) {
        if (!isReached_[size_t(area)]) reached_.push_back(area);
        isReached_[size_t(area)] = true;
    };
    for (const int start : starts) reach(ways_.areaOf(start));
    for (size_t i = 0; i < reached_.size(); ++i) {
        const int area = reached_[i];
        for (const Ways::Way& way : ways_.leaving(area)) {
            if (way.to == Ways::outside) {
                if (toRim_.empty()) {
                    toRim_ = trailTo(way.start);
                    toRim_.push_back(way.end);
                }
                continue;
            }
            sources_[size_t(way.to)].push_back(area);
            if (!isReached_[size_t(way.to)]) jumps_[size_t(way.to)] = way.start;
            reach(way.to);
        }
    }
}

std::vector<int> Journey::spaces() const {
    std::vector<int> all;
    for (const int area : reached_) std::ranges::copy(ways_.spacesOf(area), std::back_inserter(all));
    return all;
}

Journey::Trail Journey::trailTo(int space) const {
    constexpr size_t longest = 5;
    Trail trail{space};
    for (int jump = space; trail.size() < longest;) {
        jump = jumps_[size_t(ways_.areaOf(jump))];
        if (jump < 0) break;
        trail.insert(trail.begin(), jump);
    }
    return trail;
}

Journey::Trail Journey::toTrap(const std::vector<int>& goals) const {
    std::vector<bool> leadsOn(isReached_.size());
    std::vector<int> next;
    auto add = [&](int area) {
        if (!leadsOn[size_t(area)]) next.push_back(area);
        leadsOn[size_t(area)] = true;
    };
    for (const int goal : goals) add(ways_.areaOf(goal));
    for (size_t i = 0; i < next.size(); ++i) {
        for (const int source : sources_[size_t(next[i])]) add(source);
    }
    const auto trap = std::ranges::find_if(reached_, [&](int area) { return !leadsOn[size_t(area)]; });
    return trap == reached_.end() ? Trail() : trailTo(ways_.spacesOf(*trap).front());
}

class Check {
public:
    Check(Source& source, const MapPlan& plan, const Element& map, const PhysData& matter)
        : plan_(plan), map_(map), matter_(matter), jumpers_(source), furniture_(source, plan) {}
    void run() const;

private:
    Spaces measure(bool isShut) const;
    std::vector<int> freeAt(const Furniture::Arrival& arrival, const Spaces& spaces) const;
    std::vector<int> startsIn(const Spaces& spaces) const;
    std::vector<int> goalsIn(const Spaces& spaces) const;
    void checkDoors(const Spaces& open, const Journey& journey) const;
    void expectNone(const Journey::Trail& trail, const Spaces& spaces, const std::string& fault) const;

    const MapPlan& plan_;
    const Element& map_;
    const PhysData& matter_;
    const Jumpers jumpers_;
    const Furniture furniture_;
};

// Measures the map with all switched doors open and lifts running, or with the doors shut and the lifts off.
Spaces Check::measure(bool isShut) const {
    std::vector<Spaces::Box> boxes = furniture_.boxes;
    std::vector<Spaces::Shaft> shafts;
    for (const Furniture::Mechanism& mechanism : furniture_.mechanisms) {
        const bool isOff = isShut && !mechanism.switches.empty();
        const Vector3 from(mechanism.cells.from), to(mechanism.cells.to);
        if (mechanism.isLift && !isOff) shafts.push_back(mechanism.cells);
        if (!mechanism.isLift && isOff) boxes.push_back({Matrix4(1), (from + to) * 0.5f, to - from + 1.f});
    }
    return Spaces(plan_, matter_, boxes, shafts);
}

// The free places of an arrival. There has to be one.
std::vector<int> Check::freeAt(const Furniture::Arrival& arrival, const Spaces& spaces) const {
    std::vector<int> free;
    for (const Vector3 place : arrival.places) {
        if (const int space = spaces.at(place); space >= 0) free.push_back(space);
    }
    if (free.empty()) arrival.thing->element.fail("there is no room for an avatar that arrives here");
    return free;
}

std::vector<int> Check::startsIn(const Spaces& spaces) const {
    std::vector<int> starts;
    for (const Furniture::Arrival& start : furniture_.starts) starts.push_back(freeAt(start, spaces).front());
    return starts;
}

std::vector<int> Check::goalsIn(const Spaces& spaces) const {
    std::vector<int> goals = startsIn(spaces);
    for (const Vector3 exit : furniture_.exits) {
        if (const int space = spaces.at(exit); space >= 0) goals.push_back(space);
    }
    return goals;
}

// Stops when there is such a way. {} in the fault stands for its last cell.
void Check::expectNone(const Journey::Trail& trail, const Spaces& spaces, const std::string& fault) const {
    if (trail.empty()) return;
    auto cell = [&](int space) {
        const Cell cell = cellAt(spaces.placeOf(space) + up * 0.5f);
        return std::to_string(cell.x) + " " + std::to_string(cell.y) + " " + std::to_string(cell.z);
    };
    std::string text = fault;
    text.replace(text.find("{}"), 2, cell(trail.back()));
    for (size_t i = 0; i + 1 < trail.size(); ++i) text += (i ? ", " : "; one gets there by jumps from ") + cell(trail[i]);
    map_.fail(text);
}

void Check::run() const {
    const Spaces spaces = measure(false);
    const std::vector<int> starts = startsIn(spaces), goals = goalsIn(spaces);
    if (starts.empty()) return;
    auto travel = [&](const Ways::Jumper& jumper) {
        Journey journey(spaces, jumper, starts);
        expectNone(journey.toTrap(goals), spaces, "nobody gets away from {}: it needs steps, a ladder or a lower rim");
        return journey;
    };
    const Journey usual = travel(jumpers_.weakest);
    for (const Furniture::Arrival& wayOut : furniture_.wayOuts) {
        const bool leadsOn = std::ranges::any_of(freeAt(wayOut, spaces), [&](int space) { return usual.reaches(space); });
        if (!leadsOn) wayOut.thing->element.fail("no way leads from here to the rest of the map");
    }
    checkDoors(spaces, usual);
    expectNone(travel(jumpers_.strongest).toRim(), spaces, "one gets to the rim of the world at {}");
    travel(jumpers_.equipped);
}

// Another player may shut a door while an avatar is behind it.
void Check::checkDoors(const Spaces& open, const Journey& journey) const {
    const auto& all = furniture_.mechanisms;
    if (std::ranges::all_of(all, [](const Furniture::Mechanism& one) { return one.switches.empty(); })) return;
    const Spaces shut = measure(true);
    std::vector<int> inside, goals = goalsIn(shut);
    for (const int space : journey.spaces()) {
        if (const int same = shut.at(open.placeOf(space)); same >= 0) inside.push_back(same);
    }
    for (const Furniture::Mechanism& mechanism : all) {
        for (const Cell cell : mechanism.switches) {
            if (const int space = shut.at(Vector3(cell) - up * 0.5f); space >= 0) goals.push_back(space);
        }
    }
    expectNone(Journey(shut, jumpers_.weakest, inside).toTrap(goals), shut,
               "once its door is shut or its lift is off, nobody gets away from {}: it needs a switch");
}

}

void checkReach(Source& source, const MapPlan& plan, const Element& map, const PhysData& matter) {
    if (!plan.types.empty()) Check(source, plan, map, matter).run();
}

}
