#include "game/ai/monsters/MonsterWeaponScript.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Object.h"

namespace tess {

void MonsterWeaponScript::describe(Describe<MonsterWeaponScript>& weapon) {
    weapon.field("idle", &MonsterWeaponScript::idle)
        .field("attack", &MonsterWeaponScript::attack)
        .method("IdleWeapon", &MonsterWeaponScript::IdleWeapon)
        .method("AttackWeapon", &MonsterWeaponScript::AttackWeapon);
}

void MonsterWeaponScript::IdleWeapon() {
    const Ref<AudioSource> source = get<AudioSource>();
    if (!source || !idle) return;
    source->loop = true;
    source->play(idle);
}

void MonsterWeaponScript::AttackWeapon() {
    const Ref<AudioSource> source = get<AudioSource>();
    if (!source || !attack) return;
    source->loop = false;
    source->play(attack);
    cancel("IdleWeapon");    // after an earlier attack
    invoke("IdleWeapon", attack->length());
}

}
