#pragma once

#include "game/world/GameMapItem.h"

namespace tess {

class Collider;

// A place where the bomb may be planted. It stands in nobody's way.
class BombRespawnScript : public GameMapItem {
    COMPONENT(BombRespawnScript, GameMapItem)

public:
    int x = 0, y = 0, z = 0;    // its cell
    Ref<Collider> col;

    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;

protected:
    void start() override;
};

}
