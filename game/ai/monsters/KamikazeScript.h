#pragma once

#include "game/ai/monsters/MonsterScript.h"

namespace tess {

// A monster that runs up to its prey, swells and explodes. Players can shoot it before.
class KamikazeScript : public MonsterScript {
    COMPONENT(KamikazeScript, MonsterScript)

public:
    float distToExplode = 4, explosionRadius = 5;    // metres
    int damageExplode = 300;
    Asset<Template> explosion;
    Harm harm() const override {
        return {WeaponType::Grenade, static_cast<float>(damageExplode), explosionRadius, 0, true, runSpeed, harmlessFor()};
    }

protected:
    void Think() override;
    void AE_Attack() override;    // the clip calls this when the monster has swollen enough

private:
    void AE_Fuse() { sound(attackSound); }
    void _Explode(const CallInfo& info);
};

}
