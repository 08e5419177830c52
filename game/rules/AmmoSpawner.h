#pragma once

#include "engine/scene/Component.h"
#include "game/rules/HideConfigObject.h"

namespace tess {

// The weapons that lie on this map, if the map differs from the others of its game type.
class AmmoSpawner : public Component {
    COMPONENT(AmmoSpawner, Component)

public:
    List<HideConfigObject::AmmoConfig> ammo;
    List<HideConfigObject::WeaponConfig> weapon;    // empty: the game type's usual weapons
    static Ref<AmmoSpawner> ofMap();
};

}
