#include "samples/BattleStart.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"

namespace tess::samples {

void BattleStart::describe(Describe<BattleStart>& start) { start.field("gameType", &BattleStart::gameType); }

void BattleStart::created() {
    auto map = make<TempMap>();
    map->GameType = gameType;
    Tess::OH->tempMap = map;
    realtime().listeners.add(*this);
    const std::string account = std::to_string(randomInt(1, 1'000'000));
    realtime().player().nickname = "guest " + account;
    if (realtime().address.url == RelayAddress().url) {
        realtime().setOfflineMode(true);
        connected();
    } else {
        realtime().credentials = {{"id", account}, {"token", ""}};
        realtime().connect("samples");
    }
}

void BattleStart::connected() {
    if (!Tess::BCS) realtime().joinOrCreateRoom("ground", {});    // else the battle comes back by itself
}

void BattleStart::roomJoined() {
    if (!Tess::BCS) world().add("HUDMob");
}

}
