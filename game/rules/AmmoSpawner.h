#pragma once

#include "engine/scene/Component.h"
#include "game/rules/HideConfigObject.h"

namespace tess {

// What lies about on this map, where it is something else than the game type has elsewhere.
class AmmoSpawner : public Component {
    COMPONENT(AmmoSpawner, Component)

public:
    List<HideConfigObject::AmmoConfig> ammo;
    List<HideConfigObject::WeaponConfig> weapon;    // none: as elsewhere
    static Ref<AmmoSpawner> ofMap();
};

}
