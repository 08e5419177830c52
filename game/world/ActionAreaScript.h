#pragma once

#include "game/world/GameMapItem.h"

namespace tess {

// A block of cells that moves or changes: a door, a lift, a force field.
class ActionAreaScript : public GameMapItem {
    COMPONENT(ActionAreaScript, GameMapItem)

public:
    int x1 = 0, y1 = 0, z1 = 0, x2 = 0, y2 = 0, z2 = 0;    // two opposite cells
    int areaType = 0, materialType = 0, status = 0, coordState = 0, soundType = 0, prop1 = 0, prop2 = 0, prop3 = 0;
    int id = 0;    // by which wires find it

    void SetParameters(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status,
                       int coordState, int soundType, int prop1, int prop2, int prop3, int id);
    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;
};

}
