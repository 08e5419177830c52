#include "engine/base/Random.h"
#include "tools/builder/map/MapPlan.h"

#include <algorithm>
#include <cmath>
#include <queue>
#include <tuple>

namespace tess::builder {

namespace {

Cell wayTo(const Element& element, const std::string& side) {
    if (side == "north") return {0, 0, 1};
    if (side == "south") return {0, 0, -1};
    if (side == "east") return {1, 0, 0};
    if (side == "west") return {-1, 0, 0};
    element.fail("\"" + side + "\" is not north, south, east or west");
}

// <fill from to of [shape side] [hollow]>: a block of cubes, or its walls, floor and ceiling alone.
void fill(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"from", "to", "of", "shape", "side", "level", "hollow"});
    Cell from = element.cell("from"), to = element.has("to") ? element.cell("to") : from;
    plan.fill(placement, from, to, plan.block(element, "of", placement));
    if (element.flag("hollow")) plan.fill(placement, from + 1, to - 1, {});
}

// <ramp from to of up [by]>: fills a block below a slope that rises to one side, by "slope", "steps", "stairs", or "ramp",
// which is half as steep.
void ramp(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"from", "to", "of", "up", "by"});
    Cell from = element.cell("from"), to = element.cell("to");
    std::string side = element.text("up"), by = element.text("by", "slope");
    Cell way = wayTo(element, side);
    int axis = way.x ? 0 : 2, length = to[axis] - from[axis] + 1;
    bool isGentle = by == "ramp";
    Block below = plan.block(element, "of", placement);
    for (int i = 0; i < length; ++i) {
        Cell low = from, high = to;
        low[axis] = high[axis] = way[axis] > 0 ? from[axis] + i : to[axis] - i;
        high.y = from.y + (isGentle ? i / 2 : i);
        if (high.y > to.y) element.fail("the ramp is longer than it is high");
        if (high.y > low.y) plan.fill(placement, low, high - Cell(0, 1, 0), below);
        low.y = high.y;
        std::string shape = !isGentle ? by : i % 2 ? "high ramp" : "low ramp";
        plan.fill(placement, low, high, {below.type, placement.applyShape(shapeNamed(element, shape, side))});
    }
}

// <room from to walls [floor roof corners windows eaves]>: a house without doors. Its floor lies in the lowest layer.
void room(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"from", "to", "walls", "floor", "roof", "corners", "windows", "eaves"});
    Cell from = element.cell("from"), to = element.cell("to"), top(0, to.y - from.y, 0);
    Block walls = plan.block(element, "walls", placement);
    plan.fill(placement, from, to, walls);
    plan.fill(placement, from + 1, to - 1, {});
    plan.fill(placement, from + Cell(1, 0, 1), to - Cell(1, 0, 1) - top,
              element.has("floor") ? plan.block(element, "floor", placement) : walls);
    if (element.has("corners")) {
        Block corners = plan.block(element, "corners", placement);
        for (int x : {from.x, to.x}) {
            for (int z : {from.z, to.z}) plan.fill(placement, {x, from.y, z}, {x, to.y, z}, corners);
        }
    }
    if (element.has("windows")) {
        Block window = plan.block(element, "windows", placement);
        for (int axis : {0, 2}) {
            for (int place = from[axis] + 2; place + 3 <= to[axis]; place += 4) {
                for (int wall : {from[2 - axis], to[2 - axis]}) {
                    Cell low(wall, from.y + 2, wall);
                    low[axis] = place;
                    Cell high = low + Cell(0, 1, 0);
                    high[axis] += 1;
                    plan.fill(placement, low, high, window);
                }
            }
        }
    }
    int eaves = element.number("eaves", 0);
    if (element.has("roof"))
        plan.fill(placement, from + top - Cell(eaves, 0, eaves), to + Cell(eaves, 0, eaves),
                  plan.block(element, "roof", placement));
}

// <gable from to of [ends]>: a pitched roof over a house, its ridge along the longer side; `from` and `to` are its lowest layer.
void gable(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"from", "to", "of", "ends"});
    Cell from = element.cell("from"), to = element.cell("to");
    int across = to.x - from.x < to.z - from.z ? 0 : 2;
    int roof = plan.block(element, "of", placement).type;
    Block ends = plan.block(element, element.has("ends") ? "ends" : "of", placement);
    const char *up = across ? "north" : "east", *down = across ? "south" : "west";
    for (Cell low = from, high = to; low[across] <= high[across]; ++low[across], --high[across], ++low.y, ++high.y) {
        Cell near = high, far = low;
        near[across] = low[across];
        far[across] = high[across];
        for (int place : {from[2 - across] + 1, to[2 - across] - 1}) {
            Cell first = low, last = high;
            first[2 - across] = last[2 - across] = place;
            plan.fill(placement, first, last, ends);
        }
        if (low[across] == high[across]) {
            plan.fill(placement, low, high, {roof, shapeNamed(element, "slab", "")});
            break;
        }
        plan.fill(placement, low, near, {roof, placement.applyShape(shapeNamed(element, "slope", up))});
        plan.fill(placement, far, high, {roof, placement.applyShape(shapeNamed(element, "slope", down))});
    }
}

// <cliffs width height of top [layers seed]>: rocks around the map that rise towards its edge, with a cover on each ledge and
// layers of another kind. Nobody jumps up their faces.
void cliffs(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"width", "height", "of", "layers", "top", "seed"});
    constexpr int face = 6;
    Block rock = plan.block(element, "of", placement), cover = plan.block(element, "top", placement),
          layer = element.has("layers") ? plan.block(element, "layers", placement) : rock;
    float width = float(element.number("width", 8)), height = float(element.number("height", 8)),
          seed = float(element.number("seed", 1));
    const int wide = plan.world.sizeX, deep = plan.world.sizeZ;
    std::vector<int> rises(size_t(wide * deep));
    auto riseAt = [&](int x, int z) -> int& { return rises[size_t(x * deep + z)]; };
    for (int x = 0; x < wide; ++x) {
        for (int z = 0; z < deep; ++z) {
            int edge = std::min({x, z, wide - 1 - x, deep - 1 - z});
            float along = float(x) * 0.23f + float(z) * 0.31f + seed * 7;
            float depth = width * (0.72f + 0.2f * std::sin(along) + 0.14f * std::sin(along * 2.7f + seed));
            if (float(edge) >= depth) continue;
            float slope = height / face * (1 - float(edge) / depth) * (0.85f + 0.2f * std::sin(along * 0.6f + 2));
            riseAt(x, z) = face * (int(slope) + 1) + int((slope - std::floor(slope)) * 3);
        }
    }
    // Hollows are filled, so that a way leads down from each ledge to the middle.
    using Height = std::tuple<int, int, int>;    // and its place
    std::priority_queue<Height, std::vector<Height>, std::greater<>> next;
    std::vector<bool> isDone(rises.size());
    next.emplace(0, wide / 2, deep / 2);
    while (!next.empty()) {
        auto [height, x, z] = next.top();
        next.pop();
        for (auto [nextX, nextZ] : {std::pair(x + 1, z), std::pair(x - 1, z), std::pair(x, z + 1), std::pair(x, z - 1)}) {
            bool isInside = nextX >= 0 && nextZ >= 0 && nextX < wide && nextZ < deep;
            if (!isInside || isDone[size_t(nextX * deep + nextZ)]) continue;
            isDone[size_t(nextX * deep + nextZ)] = true;
            riseAt(nextX, nextZ) = std::max(riseAt(nextX, nextZ), height);
            next.emplace(riseAt(nextX, nextZ), nextX, nextZ);
        }
    }
    for (int x = 0; x < wide; ++x) {
        for (int z = 0; z < deep; ++z) {
            int ground = plan.groundAt(x, z), rise = std::min(riseAt(x, z), plan.world.sizeY - 1 - ground);
            if (rise < 1) continue;
            plan.fill({}, {x, ground - 1, z}, {x, ground + rise - 2, z}, rock);
            const float bend = std::sin(float(x) * 0.11f + float(z) * 0.13f + seed) * 1.5f;    // of the layers
            for (int y = (7 - int(std::lround(bend))) % 5; y < rise - 2; y += 5) plan.set({x, ground + y, z}, layer);
            plan.set({x, ground + rise - 1, z}, cover);
        }
    }
}

// <ivy of on [seed]>: leaves hang here and there from high edges of one kind of ground.
void ivy(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"of", "on", "seed"});
    constexpr int lowestEdge = 4, headroom = 3;
    const Block leaves = plan.block(element, "of", placement);
    const int ground = plan.block(element, "on", placement).type;
    const float seed = float(element.number("seed", 1));
    std::vector<std::pair<Cell, Cell>> strands;
    for (int x = 1; x < plan.world.sizeX - 1; ++x) {
        for (int z = 1; z < plan.world.sizeZ - 1; ++z) {
            const int floor = plan.groundAt(x, z);
            int edge = floor;
            for (Cell beside : {Cell(x + 1, 0, z), Cell(x - 1, 0, z), Cell(x, 0, z + 1), Cell(x, 0, z - 1)}) {
                beside.y = plan.groundAt(beside.x, beside.z) - 1;
                if (plan.typeAt(beside) == ground) edge = std::max(edge, beside.y);
            }
            const int length = int(1.8f * (std::sin(float(x) * 1.9f + seed) + std::sin(float(z) * 2.3f + seed * 2)));
            const int end = std::max(edge - length + 1, floor + headroom);
            if (edge - floor + 1 >= lowestEdge && end <= edge) strands.push_back({{x, end, z}, {x, edge, z}});
        }
    }
    for (auto [from, to] : strands) plan.fill({}, from, to, leaves);
}

// <mound at radius height of top>: a round hill, `at` the middle of its foot.
void mound(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"at", "radius", "height", "of", "top"});
    Block inside = plan.block(element, "of", placement), cover = plan.block(element, "top", placement);
    Cell at = element.cell("at");
    int radius = element.number("radius", 5), height = element.number("height", 3);
    for (int x = -radius; x <= radius; ++x) {
        for (int z = -radius; z <= radius; ++z) {
            float far = std::sqrt(float(x * x + z * z)) / (float(radius) + 0.5f);
            int rise = int(std::lround(float(height) * (1 - far * far)));
            if (far >= 1 || rise < 1) continue;
            plan.fill(placement, at + Cell(x, -1, z), at + Cell(x, rise - 2, z), inside);
            plan.fill(placement, at + Cell(x, rise - 1, z), at + Cell(x, rise - 1, z), cover);
        }
    }
}

// <tree at [height trunk crown size]>
void tree(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"at", "height", "trunk", "crown", "size"});
    Block trunk = plan.block(element, "trunk", "log", placement), crown = plan.block(element, "crown", "leaves", placement);
    Cell at = element.cell("at");
    int height = element.number("height", 5), size = element.number("size", 2);
    Cell middle = at + Cell(0, height - 1, 0);
    for (int y = -1; y <= size; ++y) {
        int reach = y < size ? size - std::max(0, y - size + 2) : size - 1;
        for (int x = -reach; x <= reach; ++x) {
            for (int z = -reach; z <= reach; ++z) {
                bool isCorner = std::abs(x) == reach && std::abs(z) == reach && reach > 0;
                Cell cell = middle + Cell(x, y, z);
                if (!isCorner && !plan.typeAt(placement.apply(cell))) plan.fill(placement, cell, cell, crown);
            }
        }
    }
    plan.fill(placement, at, middle, trunk);
}

// <place part at [turn]>: a <part name> that was told before, with its own zero at that cell.
void place(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"part", "at", "turn"});
    int turn = element.number("turn", 0);
    if (turn % 90) element.fail("parts are turned by 90, 180 or 270");
    plan.buildPart(element, element.text("part"), Placement{element.cell("at"), (turn / 90 % 4 + 4) % 4}.within(placement));
}

// <repeat count step>: everything in it several times, each a step further.
void repeat(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"count", "step"});
    Cell step = element.cell("step");
    for (int i = 0; i < element.number("count", 1); ++i) plan.build(element, Placement{step * i}.within(placement));
}

// <scatter part from to count on [seed gap]>: the part here and there on open ground of one kind, turned any way.
void scatter(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"part", "from", "to", "count", "on", "seed", "gap"});
    Random random(uint32_t(element.number("seed", 1)));
    Cell from = element.cell("from"), to = element.cell("to");
    int ground = plan.block(element, "on", placement).type, gap = element.number("gap", 4),
        left = element.number("count", 10);
    std::vector<Cell> taken;
    for (int tries = left * 30; tries > 0 && left > 0; --tries) {
        Cell local(random.whole(from.x, to.x + 1), 0, random.whole(from.z, to.z + 1));
        Cell at = placement.apply(local);
        at.y = plan.groundAt(at.x, at.z);
        bool isClose = std::any_of(taken.begin(), taken.end(), [&](Cell other) {
            return std::max(std::abs(other.x - at.x), std::abs(other.z - at.z)) < gap;
        });
        if (isClose || plan.typeAt(at - Cell(0, 1, 0)) != ground) continue;
        taken.push_back(at);
        plan.buildPart(element, element.text("part"), {at, random.whole(0, 4)});
        --left;
    }
}

// <mirror at [swap]>: everything in it, and once more with x seen in a mirror before cell `at`. Words of `swap` change places
// there in pairs, so that one side is red and the other blue.
void mirror(MapPlan& plan, const Element& element, const Placement& placement) {
    element.expectNoMore({"at", "swap"});
    plan.build(element, placement);
    Placement mirrored{{element.number("at", plan.world.sizeX / 2) * 2 - 1, 0, 0}, 0, true};
    plan.buildSwapped(element, element.text("swap", ""), mirrored.within(placement));
}

constexpr std::pair<const char*, Instruction> instructions[] = {
    {"fill", fill}, {"ramp", ramp}, {"room", room},   {"gable", gable},     {"cliffs", cliffs}, {"mound", mound},
    {"ivy", ivy},   {"tree", tree}, {"place", place}, {"scatter", scatter}, {"mirror", mirror}, {"repeat", repeat}};

}

Instruction findInstruction(const std::string& name) {
    for (const auto& [known, run] : instructions) {
        if (name == known) return run;
    }
    return nullptr;
}

}
