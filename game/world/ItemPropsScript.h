#pragma once

#include "engine/scene/Component.h"
#include "game/world/CubePhys.h"

namespace tess {

// Where an item can be put.
enum class ItemPlaceType { fourRotations, onFloor, onTheSide, onTheCeil, onTheItem, justUse, onAnyCube };
inline EnumNames enumNames(ItemPlaceType) {
    return {{"fourRotations", 0}, {"onFloor", 1}, {"onTheSide", 2}, {"onTheCeil", 3},
            {"onTheItem", 4},     {"justUse", 5}, {"onAnyCube", 6}};
}

// Makes its object a map item: gameplay finds it by its number.
class ItemPropsScript : public Component {
    COMPONENT(ItemPropsScript, Component)

public:
    int id = 0;                       // by the cell it stands on: itemIdAt()
    int itemType = 0;                 // the number of its template in the block kit
    int state = 0;                    // 0 after a reset
    CubePhys phys = CubePhys::air;    // the matter of its cell, where there is no cube
    bool canActivate = false;         // by the use key
    bool canUp = false;               // the same, for team 1 alone
    bool onlyByMaster = false;        // nobody else changes its state
    bool magicItem = false;           // of no place: it is used at once
    ItemPlaceType placeType = ItemPlaceType::fourRotations;
    Color lightColor{0, 0, 0, 1};    // lights up the cubes around it
};

}
