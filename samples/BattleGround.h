#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/core/GameType.h"
#include "game/world/CubePhys.h"
#include "game/world/MapFile.h"

namespace tess::samples {

// A small map to run around in: steps, a house, a pool with a ladder, ice and a lift. The battle's own scene joins it. With a
// --server, all who come there meet in one room.
class BattleGround : public Component, public RealtimeListener {
    COMPONENT(BattleGround, Component)

public:
    GameType gameType = GameType::shooter;

protected:
    void created() override;
    void connected() override;
    void roomJoined() override;

private:
    void fill(Cell from, Cell to, int type, int data = 0);
    void addHills();
    void addHouse();
    void addPool();
    void lay(Cell from, Cell to, CubePhys kind, const char* look);

    MapFile map_;
};

}
