/*
 * Refuses a planned map that would show holes between its cubes, lack objects that its game types
 * need, or have spawns that cannot be reached. One check walks the grid of cubes, one the list of
 * things with their tags, and one asks the navigation for paths between spawns. A problem is
 * reported on the element it belongs to, or on the map's where no single element is at hand, and
 * ends the check. The plan itself is only read.
 */
#include "tools/builder/map/checks.h"

#include "game/core/gameTypes.h"
#include "game/world/shapes/CubeShape.h"

#include <algorithm>
#include <set>

namespace tess::builder {

namespace {

// Asks for each triangle whether the point lies to the left of its three edges, seen from the tip
// of the normal. So triangles must be wound anticlockwise from there, while the point's depth
// along the normal makes no difference. The tolerance counts points on an edge as inside.
bool covers(const ShapePart& part, Vector3 point, Vector3 normal) {
    for (size_t i = 0; i < part.triangles.size(); i += 3) {
        bool isInside = true;
        for (size_t k = 0; k < 3; ++k) {
            Vector3 a = part.points[part.triangles[i + k]], b = part.points[part.triangles[i + (k + 1) % 3]];
            isInside &= glm::dot(glm::cross(b - a, point - a), normal) >= -1e-5f;
        }
        if (isInside) return true;
    }
    return false;
}

bool isSpawn(const MapPlan::Thing& thing) {
    auto isOne = [](const std::string& tag) { return tag.starts_with("Resp"); };
    return isOne(thing.element.text("tag", "")) || (thing.item && std::ranges::any_of(thing.item->tags, isOne));
}

}

bool leavesHole(int shape, int side) {
    if (!CubeShape::of(shape).likeNeighbourHides[size_t(side)]) return false;
    constexpr int samples = 10;
    Vector3 out = Side::offset[side];
    // Relies on opposite sides having numbers that differ in the lowest bit alone, such as 2 and
    // 3.
    const ShapePart &own = CubeShape::of(shape).parts[size_t(side)], &next = CubeShape::of(shape).parts[size_t(side ^ 1)];
    for (int u = 0; u < samples; ++u) {
        for (int v = 0; v < samples; ++v) {
            // Middles of a ten by ten grid, from -0.45 to 0.45, so no sample lies on the rim.
            Vector3 at(float(u * 2 + 1) / (samples * 2) - 0.5f, float(v * 2 + 1) / (samples * 2) - 0.5f, 0);
            at = out.x != 0 ? Vector3(0, at.x, at.y) : out.y != 0 ? Vector3(at.x, 0, at.y) : at;
            // Each cube is measured from its own middle: the shared plane lies at +0.5 in the
            // first and at -0.5 in the second.
            if (covers(own, at + out * 0.5f, out) && !covers(next, at - out * 0.5f, -out)) return true;
        }
    }
    return false;
}

void checkCubes(const MapPlan& plan, const Element& map) {
    const CubeWorld& world = plan.world;
    // Sampled once, on the first call, since it depends on shapes alone. Shape 0 keeps false
    // throughout.
    static const auto holes = [] {
        std::array<std::array<bool, Side::count>, CubeShape::count> holes{};
        for (int shape = 1; shape < CubeShape::count; ++shape) {
            for (int side = 0; side < Side::count; ++side) holes[size_t(shape)][size_t(side)] = leavesHole(shape, side);
        }
        return holes;
    }();
    for (int y = 0; y < world.sizeY; ++y) {
        for (int z = 0; z < world.sizeZ; ++z) {
            for (int x = 0; x < world.sizeX; ++x) {
                int type = world.grid.get(x, y, z), shape = world.grid.getdata(x, y, z);
                if (!type) continue;
                auto fail = [&](const std::string& what) {
                    map.fail(plan.kit.cubeName(type) + " at " + std::to_string(x) + " " + std::to_string(y) + " " +
                             std::to_string(z) + " " + what);
                };
                const CubeKinds::Kind& kind = (*world.kinds)[type];
                if (kind.mesh == CubeMesh::none) fail("is of a kind that is never drawn");
                if (y == world.sizeY - 1) fail("stands in the topmost layer, which stays free");
                // Shapes from here on are used as an index into `holes`, so unknown ones have to
                // stop here.
                if (kind.mesh == CubeMesh::water || shape == 0 || shape >= CubeShape::count) continue;
                for (int side = 0; side < Side::count; ++side) {
                    Cell next = Cell(x, y, z) + Side::offset[side];
                    if (!holes[size_t(shape)][size_t(side)] || !world.IsInWorld(next)) continue;
                    int nextType = plan.typeAt(next);
                    bool hides = nextType == type || (*world.kinds)[nextType].drawType == CubeDrawTypes::solid;
                    // The table compares a shape with itself, so it says nothing about neighbours
                    // of different shapes.
                    if (hides && world.grid.getdata(next.x, next.y, next.z) == shape)
                        fail("and the one beside it have the same shape and leave a hole between them; put another cube "
                             "there");
                }
            }
        }
    }
}

void checkThings(const MapPlan& plan, const Element& map) {
    std::set<int> ids;
    std::set<std::string> names;
    std::map<std::string, int> tags;
    for (const MapPlan::Thing& thing : plan.things) {
        ++tags[thing.element.text("tag", "")];
        if (thing.item) {
            for (const std::string& tag : thing.item->tags) ++tags[tag];
        }
        if (thing.isPlaced && !plan.world.IsInWorld(thing.cell)) thing.element.fail("this thing stands outside of the map");
        // Ids are made from the cell, so two items on one cell would share one.
        if (thing.item && !ids.insert(itemIdAt(thing.cell)).second)
            thing.element.fail("another map item stands on the same cell");
        // The order of the conditions matters: only names of items, and no empty ones, get into
        // the set.
        if (std::string name = thing.element.text("name", ""); thing.item && !name.empty() && !names.insert(name).second)
            thing.element.fail("another map item has the name " + name);
    }
    for (GameType type : plan.types) {
        for (const GameTypeTraits::Need& need : traitsOf(type).needs) {
            // Looking up a tag that no thing has adds it with 0, which the message can then print.
            if (tags[need.tag] >= need.count) continue;
            map.fail("for " + fields::printEnum(int(type), enumNames(GameType())) + " a map has " +
                     std::to_string(need.count) + " objects with the tag " + need.tag + " or more; here are " +
                     std::to_string(tags[need.tag]));
        }
    }
}

void checkWays(const MapPlan& plan, const NavigationMap& ways) {
    const MapPlan::Thing* first = nullptr;
    auto leads = [&](Vector3 from, Vector3 to) {
        auto path = ways.path(from, to);
        // A path may end short of its goal, so its last point has to be within a metre of it.
        return !path.empty() && glm::distance(path.back(), to) < 1;
    };
    for (const MapPlan::Thing& thing : plan.things) {
        if (!isSpawn(thing)) continue;
        if (!ways.nearest(thing.position, 0.5f)) thing.element.fail("nobody can stand here");
        // All spawns are measured against the first, which takes one path for each instead of one
        // for each pair.
        if (!first) first = &thing;
        if (!leads(first->position, thing.position))
            thing.element.fail("no way leads here from the place in line " + std::to_string(first->element.line()));
    }
}

}
