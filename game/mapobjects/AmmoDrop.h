#pragma once

#include "engine/net/NetworkView.h"
#include "game/catalogue/kinds.h"
#include "game/player/ArmedPawn.h"
#include "game/rules/BattleListener.h"

namespace tess {

// A box with ammunition for one kind of weapon. People take it with the use key.
class AmmoDrop : public BattleListener {
    COMPONENT(AmmoDrop, BattleListener)

public:
    WeaponGroup weaponGroup = WeaponGroup::pistol;
    void Activate(const Ref<ArmedPawn>& user);
    void DestroObj();    // for everybody
    void teamChanged(int team) override;

protected:
    void start() override;

private:
    void ChangeMaterial(bool plain) const;    // zombies don't see the line around boxes
    void _DestroyAmmo(const CallInfo& info);
};

}
