#include "game/ai/monsters/DogScript.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"

namespace tess {

void DogScript::describe(Describe<DogScript>& dog) {
    dog.field("distToJumpHit", &DogScript::distToJumpHit).remote("_JumpAttack", &DogScript::_JumpAttack);
}

void DogScript::Think() {
    if (monsterBhv != chase || !targetPlayer) return;
    if (!hasPrey()) {
        monsterBhv = idle;
        return;
    }
    const bool dares = randomFloat(0, 1) > 0.5f;
    if (!dares || distanceTo(*targetPlayer) >= distToJumpHit || gameTime() < nextMoveTime || harmlessFor() > 0) return;
    const Vector3 prey = targetPlayer->transform().position(), self = transform().position();
    transform().setRotation(lookRotation({prey.x - self.x, 0, prey.z - self.z}));
    lastHitTime = gameTime();
    view()->call("_JumpAttack", To::all);
}

void DogScript::_JumpAttack(const CallInfo&) {
    if (dead) return;
    sound(attackSound);
    nextRoarTime = gameTime() + (attackSound ? attackSound->length() : 0) + 0.5f;
    nextMoveTime = gameTime() + 2;
    monsterBhv = jump;
    isHitting = leaping;
    anim->setTrigger("jumpattack");
}

void DogScript::UpdateMonsterAttack() {
    if (monsterBhv == jump)
        leap();
    else
        MonsterScript::UpdateMonsterAttack();
}

// The dog flies ahead until it lands, hits an obstacle or reaches its prey.
void DogScript::leap() {
    constexpr float crouches = 0.2f, lasts = 1, head = 0.5f;    // seconds, metres
    constexpr LayerMask stops = GameLayerMask::solid | GameLayerMask::this_player | GameLayerMask::player;
    const float since = gameTime() - lastHitTime;
    halt();
    if (since > lasts) {
        isHitting = calm;
        monsterBhv = chase;
        return;
    }
    if (since < crouches || isHitting == landed) return;
    if (physics::raycast(transform().position() + up * 0.5f, transform().forward(), head, stops)) isHitting = landed;
    if (isHitting != landed && agent->isOnMesh())
        agent->setSimulatedPosition(transform().position() + transform().forward() * jumpSpeed * frameTime());
}

}
