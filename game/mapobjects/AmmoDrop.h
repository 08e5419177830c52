#pragma once

#include "game/catalogue/kinds.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/Loot.h"

namespace tess {

// A box with ammunition for one kind of weapon. People take it with the use key.
class AmmoDrop : public Loot {
    COMPONENT(AmmoDrop, Loot)

public:
    AmmoDrop() : Loot("_DestroyAmmo") {}
    WeaponGroup weaponGroup = WeaponGroup::pistol;
    void Activate(const Ref<ArmedPawn>& user);
    void teamChanged(int team) override;

protected:
    void start() override;
    void give(ArmedPawn& avatar) override;

private:
    void ChangeMaterial(bool plain) const;                    // zombies don't see the line around boxes
    const WeaponParamsObj* gunOf(ArmedPawn& avatar) const;    // the gun that uses this ammunition
};

}
