#include "game/ai/monsters/KamikazeScript.h"

#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/weapons/blast.h"

namespace tess {

void KamikazeScript::describe(Describe<KamikazeScript>& kamikaze) {
    kamikaze.field("distToExplode", &KamikazeScript::distToExplode)
        .field("explosionRadius", &KamikazeScript::explosionRadius)
        .field("damageExplode", &KamikazeScript::damageExplode)
        .field("explosion", &KamikazeScript::explosion)
        .method("AE_Fuse", &KamikazeScript::AE_Fuse)
        .remote("_Explode", &KamikazeScript::_Explode);
}

void KamikazeScript::Think() {
    if (monsterBhv != chase || !targetPlayer) return;
    if (!hasPrey()) {
        monsterBhv = idle;
        return;
    }
    const bool swells = gameTime() - lastHitTime < hitDeltaTime;    // a hard hit can stop the swelling
    if (swells || harmlessFor() > 0 || distanceTo(*targetPlayer) >= distToExplode) return;
    lastHitTime = gameTime();
    CreateHit();
}

void KamikazeScript::AE_Attack() {
    if (!dead && runsHere()) view()->call("_Explode", To::all);
}

// All clients show the explosion, and the client that runs the monster deals the damage. The monster itself dies, too.
void KamikazeScript::_Explode(const CallInfo&) {
    if (dead) return;
    health = std::min(health, 10);
    auto hit = hitOf(static_cast<float>(damageExplode));
    hit->weaponType = WeaponType::Grenade;
    Explosion::Create(transform().position() + up * 0.6f, explosionRadius, hit, explosion);
}

}
