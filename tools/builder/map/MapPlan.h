#pragma once

#include "game/core/GameType.h"
#include "game/world/CubeWorld.h"
#include "game/world/lighting.h"
#include "tools/builder/map/Element.h"
#include "tools/builder/map/Kit.h"
#include "tools/builder/map/Placement.h"

#include <deque>
#include <map>
#include <vector>

namespace tess::builder {

struct Block {
    int type = 0, shape = 0;
};

// A map while it is built from its source:
//
//     <map size="96 32 64" types="shooter teams">            roof="9" leaves out of the minimap what lies higher,
//                                                            sky="5" makes a night of it
//       <fill from="0 0 0" to="95 3 63" of="dirt"/>
//       <mirror at="48" swap="Red Blue">                   all in it twice, the second time from the other side
//         <room from="10 4 10" to="20 8 18" walls="brick" floor="planks" roof="roof"/>
//         <fill from="14 5 10" to="15 7 10" of="air"/>
//         <copy of="items/ladder" at="12 5 9" turn="90"/>
//         <object tag="RespawnRed" at="15 5 14"/>
//       </mirror>
//       <object name="Day"> <Environment hour="16"/> </object>
//     </map>
//
// instructions.cpp has the list of instructions. A later one overwrites the cubes of earlier ones. <copy> and <object> go
// into the scene; with at="x y z" they stand on the floor of that cell, and map items of the block kit in its middle. A door
// that is two cells wide also says to="x y z". Doors of cubes, lifts and force fields fill the cells between the two:
//
//     <copy of="items/sliding_door" name="Gate" at="10 5 20" to="13 8 20" cubes="steel" into="west"/>
class MapPlan {
public:
    MapPlan(const Element& map, const Kit& kit);

    const Kit& kit;
    CubeWorld world;
    std::vector<GameType> types;
    int roof = 0;              // cubes above this height aren't on the minimap
    int sky = brightestSky;    // its light; less for a night, in which lamps are brighter than it

    // An object of the scene.
    struct Thing {
        Element element;
        Vector3 position{0};
        float yaw = 0;
        bool isPlaced = false;        // else it says itself where it is
        Cell cell{0}, lastCell{0};    // a thing that takes several stands in the middle between them
        std::optional<Kit::Item> item = {};
        std::vector<std::pair<const char*, int>> areaFields = {};
    };
    std::vector<Thing> things;
    std::vector<Element> previews;

    // Runs all instructions within an element.
    void build(const Element& parent, const Placement& placement);
    void buildPart(const Element& caller, const std::string& name, const Placement& placement);
    void buildSwapped(const Element& parent, const std::string& words, const Placement& placement);

    void set(Cell cell, Block block);
    void fill(const Placement& placement, Cell from, Cell to, Block block);
    int typeAt(Cell cell) const;                                                // outside of the world there is nothing
    int groundAt(int x, int z) const { return groundAt(x, z, world.sizeY); }    // the lowest free cell above everything
    int groundAt(int x, int z, int below) const;

    // The cube that an attribute names, in the shape that the element may tell by "shape" and "side".
    Block block(const Element& element, const char* attribute, const Placement& placement) const;
    Block block(const Element& element, const char* attribute, const char* otherwise, const Placement& placement) const;

private:
    void addThing(const Element& element, const Placement& placement);
    void describeArea(Thing& thing, const Placement& placement);
    int cubeNamed(const Element& element, const std::string& name) const;

    int areas_ = 0;
    std::map<std::string, Element> parts_;
    std::deque<ElementContext> contexts_;
};

// Shapes by name, in the way that their high or full side looks to the south, west, east or north.
int shapeNamed(const Element& element, const std::string& name, const std::string& side);

using Instruction = void (*)(MapPlan& plan, const Element& element, const Placement& placement);
Instruction findInstruction(const std::string& name);    // none when there is none of that name

}
