#pragma once

#include "engine/scene/Component.h"
#include "game/world/CubePhys.h"

namespace tess {

// Places where a map editor can put an item.
enum class ItemPlaceType { fourRotations, onFloor, onTheSide, onTheCeil, onTheItem, justUse, onAnyCube };
inline EnumNames enumNames(ItemPlaceType) {
    return {{"fourRotations", 0}, {"onFloor", 1}, {"onTheSide", 2}, {"onTheCeil", 3},
            {"onTheItem", 4},     {"justUse", 5}, {"onAnyCube", 6}};
}

// Makes its object a map item, which other code finds by its number.
class ItemPropsScript : public Component {
    COMPONENT(ItemPropsScript, Component)

public:
    int id = 0;                       // number of the item's cell, see itemIdAt()
    int itemType = 0;                 // number of the template in the block kit
    int state = 0;                    // 0 after a reset
    CubePhys phys = CubePhys::air;    // the matter of the item's cell if there is no cube
    bool canActivate = false;         // players can use the item with the use key
    bool canUp = false;               // only team 1 can use the item
    bool onlyByMaster = false;        // only the master changes the state
    bool magicItem = false;           // has no place on the map; is used at once
    ItemPlaceType placeType = ItemPlaceType::fourRotations;
    Color lightColor{0, 0, 0, 1};    // light on the cubes around the item
};

}
