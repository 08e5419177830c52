#pragma once

#include "engine/base/List.h"
#include "game/weapons/Loot.h"

namespace tess {

// A weapon that lies in the world with its ammunition.
class WeaponWorld : public Loot {
    COMPONENT(WeaponWorld, Loot)

public:
    WeaponWorld() : Loot("_DestroyToOwner") {}
    float destroyDelay = 40;      // seconds until a dropped weapon vanishes; weapons laid out by a mode stay
    float freezPickupTime = 1;    // seconds after the drop until an avatar can take the weapon
    int weaponId = -1;
    static inline List<Ref<WeaponWorld>> weaponList;    // all weapons in the world

    // The data with which a mode creates the template "WeaponDrop": this weapon lies there until somebody takes it.
    static std::vector<int32_t> laidOut(int weapon, int rounds) { return {weapon, -1, rounds, -1}; }
    // The same for a weapon that an avatar has dropped. This one vanishes after `destroyDelay`.
    static std::vector<int32_t> dropped(int weapon, int rounds) { return {weapon, -2, rounds}; }

    virtual bool canPickup(const ArmedPawn& avatar) const;    // now; only then the player is asked to
    virtual void Pickup(ArmedPawn& avatar);

    void ChangeMaterial(bool plain);            // plain: without the outline, as zombies see weapons
    static void _ChangeMaterial(bool plain);    // the same for all weapons on the map

protected:
    void start() override;
    void update() override;
    void destroyed() override;
    void give(ArmedPawn& avatar) override;

private:
    void DropWeapon(int weapon);
    void DestroyDelay();

    Ref<Object> model_;
    bool isLaidOut_ = false;    // by a mode; otherwise somebody has dropped it
    int _skin = -1, _bullets = 0;
    float ground_ = 0;         // height at which the weapon comes to rest
    float pickedupTime = 0;    // game time from which an avatar can take the weapon
};

}
