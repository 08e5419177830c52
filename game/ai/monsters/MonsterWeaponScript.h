#pragma once

#include "engine/scene/Component.h"

namespace tess {

class AudioClip;

// The sounds of a monster's weapon: one while it is carried, another one during an attack.
class MonsterWeaponScript : public Component {
    COMPONENT(MonsterWeaponScript, Component)

public:
    Asset<AudioClip> idle, attack;
    void IdleWeapon();
    void AttackWeapon();

protected:
    void start() override { IdleWeapon(); }
};

}
