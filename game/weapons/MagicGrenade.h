#pragma once

#include "engine/scene/Component.h"
#include "game/weapons/ballistics.h"

namespace tess {

class ArmedPawn;

// Marks the template of an item as a grenade, and throws it.
class MagicGrenade : public Component {
    COMPONENT(MagicGrenade, Component)

public:
    std::string resourceName;    // name of the networked grenade
    float delay = 0.3f;          // seconds between two doses, for gas
    float damage = ballistics::strongestBlast;

    static constexpr float speed = 20;    // metres a second, of a throw

    int16_t dosePause() const { return static_cast<int16_t>(delay * 100); }    // as messages tell it

    void Use(ArmedPawn& avatar, float instead = 0);    // `instead` replaces the grenade's damage, unless it is 0
};

}
