#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Component.h"

namespace tess {

class ArmedPawn;

// The effect of an item, on its template. The base class puts a device in front of the avatar.
class MagicItem : public Component {
    COMPONENT(MagicItem, Component)

public:
    std::string resourceName;                 // name of the networked device
    bool check = false, checkDown = false;    // the device needs free space; the device needs ground below it
    float distForward = 1.2f, radius = 1;     // metres
    int amount = 0;

    bool canUse(const ArmedPawn& avatar) const;
    virtual bool helps(const ArmedPawn& /*avatar*/) const { return true; }    // false when a use would change nothing
    // Returns false when nothing changed; the item isn't spent then. `instead` replaces the item's amount, unless it is 0.
    virtual bool Use(ArmedPawn& avatar, float instead = 0);

protected:
    int amountOr(float instead) const { return instead != 0 ? static_cast<int>(instead) : amount; }

private:
    bool hasRoom(const ArmedPawn& avatar) const;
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
