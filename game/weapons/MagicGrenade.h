#pragma once

#include "engine/scene/Component.h"
#include "game/weapons/ballistics.h"

namespace tess {

class ArmedPawn;

// On the template of an item that is thrown.
class MagicGrenade : public Component {
    COMPONENT(MagicGrenade, Component)

public:
    std::string resourceName;    // of the grenade, which all players see
    float delay = 0.3f;          // of a gas: seconds from one dose to the next
    float damage = ballistics::strongestBlast;

    void Use(ArmedPawn& avatar, float instead = 0);    // its damage, unless that is 0
};

}
