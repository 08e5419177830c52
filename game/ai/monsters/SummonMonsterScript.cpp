#include "game/ai/monsters/SummonMonsterScript.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

void SummonMonsterScript::describe(Describe<SummonMonsterScript>& summons) {
    summons.field("monstersName", &SummonMonsterScript::monstersName)
        .field("radiusToSummon", &SummonMonsterScript::radiusToSummon);
}

void SummonMonsterScript::start() {
    constexpr int tries = 100;
    if (monstersName.empty() || !Tess::WHS || !Tess::WHS->hub || !realtime().player().isMaster()) return;
    for (int i = 0; i < tries; ++i) {
        const Vector3 place = transform().position() + dice().inSphere() * Vector3(1, 0, 1) * radiusToSummon;
        if (!Tess::WHS->IsInWorld(static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.z))) continue;
        Tess::WHS->hub->SpawnMonster(anyOf(monstersName).text(), place, 0);
        return;
    }
}

}
