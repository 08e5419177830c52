#pragma once

#include "engine/base/List.h"
#include "game/weapons/Loot.h"

namespace tess {

// A weapon that lies in the world, with its ammunition, until somebody takes it.
class WeaponWorld : public Loot {
    COMPONENT(WeaponWorld, Loot)

public:
    WeaponWorld() : Loot("_DestroyToOwner") {}
    float destroyDelay = 40;      // seconds until it vanishes; what a mode lays out stays
    float freezPickupTime = 1;    // seconds until it can be taken
    int weaponId = -1;
    static inline List<Ref<WeaponWorld>> weaponList;    // all there are

    virtual bool canPickup(const ArmedPawn& avatar) const;
    virtual void Pickup(ArmedPawn& avatar);

    void ChangeMaterial(bool plain);            // zombies see it plain, everybody else with a line around it
    static void _ChangeMaterial(bool plain);    // that of all

protected:
    void start() override;
    void update() override;
    void destroyed() override;
    void give(ArmedPawn& avatar) override;

private:
    void DropWeapon(int weapon);
    void DestroyDelay();

    Ref<Object> model_;
    int _skin = -1, _bullets = 0;
    float ground_ = 0;         // height at which it comes to rest
    float pickedupTime = 0;    // from then on it can be taken
};

}
