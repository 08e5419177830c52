#include "tools/builder/map/MapPlan.h"

#include "game/world/MapFile.h"

#include <algorithm>
#include <sstream>

namespace tess::builder {

namespace {

struct NamedShape {
    const char* name;
    int first;
    bool turns = true;
};
constexpr NamedShape shapes[] = {{"upper slab", 1, false}, {"slab", 2, false}, {"post", 3, false}, {"slope", 4},
                                 {"hanging slope", 8},     {"wall", 12},       {"corner", 16},     {"half", 20},
                                 {"low ramp", 24},         {"high ramp", 28},  {"wedge", 32},      {"stairs", 36},
                                 {"hanging stairs", 40},   {"steps", 44}};
constexpr const char* sides[] = {"south", "west", "east", "north"};

}

int shapeNamed(const Element& element, const std::string& name, const std::string& side) {
    auto shape =
        std::find_if(std::begin(shapes), std::end(shapes), [&](const NamedShape& shape) { return shape.name == name; });
    if (shape == std::end(shapes)) element.fail("there is no shape \"" + name + "\"");
    if (!shape->turns) return shape->first;
    auto turn = std::find(std::begin(sides), std::end(sides), side);
    if (turn == std::end(sides)) element.fail("\"" + side + "\" is not north, south, east or west");
    return shape->first + int(turn - std::begin(sides));
}

MapPlan::MapPlan(const Element& map, const Kit& kit) : kit(kit) {
    Cell size = map.cell("size");
    for (int axis : {0, 2}) {
        if (size[axis] <= 0 || size[axis] > 240 || size[axis] % 16)
            map.fail("a map is 16, 32, 48 … 240 cubes long and wide");
    }
    if (size.y <= 0 || size.y > 255) map.fail("a map is 1 to 255 cubes high");
    world = CubeWorld(size.x, size.y, size.z);
    world.kinds = kit.kinds();
    roof = std::clamp(map.number("roof", size.y), 1, size.y);
    sky = std::clamp(map.number("sky", brightestSky), 0, brightestSky);
    std::istringstream words(map.text("types", ""));
    for (std::string word; words >> word;) {
        try {
            types.push_back(GameType(fields::parseEnum(word, enumNames(GameType()))));
        } catch (const std::invalid_argument& error) {
            map.fail(error.what());
        }
    }
    build(map, {});
}

void MapPlan::build(const Element& parent, const Placement& placement) {
    parent.visitChildren([&](const Element& element) {
        std::string name = element.name();
        if (name == "copy" || name == "object")
            addThing(element, placement);
        else if (name == "preview")
            previews.push_back(element);
        else if (name == "part")
            parts_.emplace(element.text("name"), element);
        else if (Instruction run = findInstruction(name))
            run(*this, element, placement);
        else
            element.fail("maps can't be built with <" + name + ">");
    });
}

void MapPlan::buildPart(const Element& caller, const std::string& name, const Placement& placement) {
    auto part = parts_.find(name);
    if (part == parts_.end()) caller.fail("there is no part \"" + name + "\" above");
    build(Element(part->second.node(), caller.context()), placement);
}

void MapPlan::buildSwapped(const Element& parent, const std::string& words, const Placement& placement) {
    ElementContext& context = contexts_.emplace_back(parent.context());
    std::istringstream pairs(words);
    for (std::string first, second; pairs >> first >> second;) context.swaps.emplace_back(first, second);
    build(Element(parent.node(), context), placement);
}

void MapPlan::set(Cell cell, Block block) {
    if (!world.IsInWorld(cell)) return;
    world.grid.set(cell.x, cell.y, cell.z, block.type, block.shape);
}

void MapPlan::fill(const Placement& placement, Cell from, Cell to, Block block) {
    Cell a = placement.apply(from), b = placement.apply(to), low = glm::min(a, b), high = glm::max(a, b);
    for (int y = low.y; y <= high.y; ++y) {
        for (int z = low.z; z <= high.z; ++z) {
            for (int x = low.x; x <= high.x; ++x) set({x, y, z}, block);
        }
    }
}

int MapPlan::typeAt(Cell cell) const { return world.IsInWorld(cell) ? world.grid.get(cell.x, cell.y, cell.z) : 0; }

int MapPlan::groundAt(int x, int z, int below) const {
    int y = below;
    while (y > 0 && !typeAt({x, y - 1, z})) --y;
    return y;
}

int MapPlan::cubeNamed(const Element& element, const std::string& name) const {
    if (name == "air") return 0;
    int type = kit.cube(name);
    if (type < 0) element.fail("the block kit has no cube \"" + name + "\"");
    return type;
}

Block MapPlan::block(const Element& element, const char* attribute, const Placement& placement) const {
    Block block{cubeNamed(element, element.text(attribute))};
    if ((*kit.kinds())[block.type].drawType == CubeDrawTypes::water) block.shape = element.number("level", 7);
    if (!element.has("shape")) return block;
    block.shape = placement.applyShape(shapeNamed(element, element.text("shape"), element.text("side", "south")));
    if (block.shape < 0) element.fail("a " + element.text("shape") + " has no mirrored form");
    return block;
}

Block MapPlan::block(const Element& element, const char* attribute, const char* otherwise,
                     const Placement& placement) const {
    return element.has(attribute) ? block(element, attribute, placement) : Block{cubeNamed(element, otherwise)};
}

void MapPlan::addThing(const Element& element, const Placement& placement) {
    Thing thing{element};
    thing.isPlaced = element.has("at");
    if (element.name() == "copy") thing.item = kit.item(element.text("of"));
    if (thing.isPlaced) {
        thing.cell = placement.apply(element.cell("at"));
        thing.lastCell = element.has("to") ? placement.apply(element.cell("to")) : thing.cell;
        thing.position =
            (Vector3(thing.cell) + Vector3(thing.lastCell)) * 0.5f - (thing.item ? Vector3(0) : Vector3(0, 0.5f, 0));
        thing.yaw = placement.applyYaw(float(element.number("turn", 0)));
    } else if (thing.item) {
        element.fail("a map item says by at=\"x y z\" on which cell it stands");
    }
    if (thing.item && !thing.item->area.empty()) describeArea(thing, placement);
    things.push_back(thing);
}

void MapPlan::describeArea(Thing& thing, const Placement& placement) {
    constexpr std::pair<const char*, Cell> ends[] = {
        {"east", {1, 0, 0}}, {"north", {0, 0, 1}}, {"west", {-1, 0, 0}}, {"south", {0, 0, -1}}};    // by their number
    thing.position = thing.cell;
    thing.yaw = 0;
    thing.areaFields = {{"x1", thing.cell.x},     {"y1", thing.cell.y},     {"z1", thing.cell.z}, {"x2", thing.lastCell.x},
                        {"y2", thing.lastCell.y}, {"z2", thing.lastCell.z}, {"id", areas_++}};
    if (thing.element.has("cubes"))
        thing.areaFields.emplace_back("materialType", cubeNamed(thing.element, thing.element.text("cubes")));
    if (!thing.element.has("into")) return;
    const std::string into = thing.element.text("into");
    const auto end = std::ranges::find(ends, into, [](const auto& known) { return std::string(known.first); });
    if (end == std::end(ends)) thing.element.fail("\"" + into + "\" is not north, south, east or west");
    const Cell way = placement.apply(end->second) - placement.apply(Cell(0));
    const auto placed = std::ranges::find(ends, way, [](const auto& known) { return known.second; });
    thing.areaFields.emplace_back("prop2", static_cast<int>(placed - std::begin(ends)));
}

}
