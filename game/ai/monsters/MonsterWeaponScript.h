#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace tess {

// What a monster carries and strikes with is heard all the time, and differently while it attacks.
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
