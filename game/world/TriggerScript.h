#pragma once

#include "game/world/GameMapItem.h"

namespace tess {

// Switches what is wired to it.
class TriggerScript : public GameMapItem {
    COMPONENT(TriggerScript, GameMapItem)

public:
    int x = 0, y = 0, z = 0;    // its cell
    int triggerType = 0, state = 0, delayTime = 0;
    int condActivate = 0;    // bits: 1 near, 2 pressed, 4 hit
    int condKey = 0;         // bits: 1 red, 2 green, 4 blue, 8 gold
    int id = 0;              // by which wires find it

    void SetParameters(int x, int y, int z, int type, int state, int delayTime, int condActivate, int condKey, int id);
    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;
};

}
