#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Component.h"

namespace tess {

class ArmedPawn;

// On the template of an item: what its use does. The plain one puts a device before the avatar.
class MagicItem : public Component {
    COMPONENT(MagicItem, Component)

public:
    std::string resourceName;                 // of the device, which all players see
    bool check = false, checkDown = false;    // needs free space, and ground below it
    float distForward = 1.2f, radius = 1;     // metres
    int amount = 0;

    bool canUse(const ArmedPawn& avatar) const;
    virtual bool helps(const ArmedPawn& /*avatar*/) const { return true; }    // its use would change something
    // Whether it changed anything; otherwise it isn't spent. `instead` counts for the item's own amount, unless it is 0.
    virtual bool Use(ArmedPawn& avatar, float instead = 0);

protected:
    int amountOr(float instead) const { return instead != 0 ? static_cast<int>(instead) : amount; }

private:
    bool hasRoom(const ArmedPawn& avatar) const;
    void giveBack(const ArmedPawn& avatar) const;
};

class MagicAmmo : public MagicItem {
    COMPONENT(MagicAmmo, MagicItem)

public:
    bool helps(const ArmedPawn& avatar) const override;
    bool Use(ArmedPawn& avatar, float instead = 0) override;
};

class MagicAmmoKit : public MagicAmmo {
    COMPONENT(MagicAmmoKit, MagicAmmo)
};

class MagicHealth : public MagicItem {
    COMPONENT(MagicHealth, MagicItem)

public:
    bool helps(const ArmedPawn& avatar) const override;
    bool Use(ArmedPawn& avatar, float instead = 0) override;
};

}
