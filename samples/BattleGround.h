#pragma once

#include "game/world/CubePhys.h"
#include "game/world/MapFile.h"
#include "samples/BattleStart.h"

namespace tess::samples {

// A small map to run around in: steps, a house, a pool with a ladder, ice and a lift.
class BattleGround : public BattleStart {
    COMPONENT(BattleGround, BattleStart)

protected:
    void created() override;

private:
    void fill(Cell from, Cell to, int type, int data = 0);
    void addHills();
    void addHouse();
    void addPool();
    void lay(Cell from, Cell to, CubePhys kind, const char* look);

    MapFile map_;
};

}
