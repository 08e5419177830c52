#pragma once

#include "game/rules/Pawn.h"

namespace tess {

class Animator;

// A practice target. It shows the damage of each hit, falls over, and stands up again.
class KillDummy : public Pawn {
    COMPONENT(KillDummy, Pawn)

public:
    float fatalAngle = 60;    // degrees to either side of its front; kicks from there shake it
    int maxHealth = 100, health = 100;
    bool isOnGround() const override { return dead; }
    void ApplyDamage(const Asset<DamageMessage>& hit);

protected:
    void created() override;

private:
    bool isKicked(const DamageMessage& hit) const;
    void Die();
    void GetUp();
    Ref<Animator> anim;
    Ref<Object> head_;
};

}
