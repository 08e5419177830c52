#pragma once

#include "game/ai/monsters/MonsterScript.h"

namespace tess {

// Runs up to its prey, swells, and bursts. It is dead then, and can be shot before.
class KamikazeScript : public MonsterScript {
    COMPONENT(KamikazeScript, MonsterScript)

public:
    float distToExplode = 4, explosionRadius = 5;    // metres
    int damageExplode = 300;
    Asset<Template> explosion;
    Harm harm() const override { return {WeaponType::Grenade, static_cast<float>(damageExplode), explosionRadius, 0}; }

protected:
    void Think() override;
    void AE_Attack() override;    // it has swollen enough

private:
    void AE_Fuse() { sound(attackSound); }
    void _Explode(const CallInfo& info);
};

}
