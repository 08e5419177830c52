#pragma once

#include "game/weapons/Loot.h"

namespace tess {

// An item that lies about and is used by the first one who walks over it.
class NetItem : public Loot {
    COMPONENT(NetItem, Loot)

public:
    NetItem() : Loot("_Touch") {}
    void OnTouch(const Ref<ArmedPawn>& avatar);

protected:
    void triggerStayed(Collider& other) override;
    void give(ArmedPawn& avatar) override;
};

}
