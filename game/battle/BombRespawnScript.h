#pragma once

#include "game/world/GameMapItem.h"

namespace tess {

class Collider;

// A site for planting the bomb. Avatars can walk through it.
class BombRespawnScript : public GameMapItem {
    COMPONENT(BombRespawnScript, GameMapItem)

public:
    int x = 0, y = 0, z = 0;    // the site's cell
    Ref<Collider> col;

    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;

protected:
    void start() override;
};

}
