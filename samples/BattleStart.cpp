#include "samples/BattleStart.h"

#include "engine/base/Random.h"
#include "engine/gui/Gui.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "samples/account.h"

namespace tess::samples {

void BattleStart::describe(Describe<BattleStart>& start) { start.field("gameType", &BattleStart::gameType); }

void BattleStart::created() {
    if (Tess::GPS) Tess::GPS->SetLocale(LocaleTypes::EN);
    auto map = make<TempMap>();
    map->GameType = gameType;
    Tess::OH->tempMap = map;
    realtime().listeners.add(*this);
    realtime().player().nickname = "guest";
    if (realtime().address.url == RelayAddress().url) {
        realtime().setOfflineMode(true);
        connected();
    } else {
        startRoutine(logIn());
    }
}

// A server of rooms alone has no accounts and lets everybody in.
Routine BattleStart::logIn() {
    const std::string guest = newGuest();
    Transfer reply = signIn(guest);
    co_await reply;
    realtime().credentials = credentialsIn(reply);
    realtime().player().nickname = guest;
    if (realtime().credentials.empty())
        realtime().credentials = {{"id", std::to_string(randomInt(1, 1'000'000))}, {"token", ""}};
    realtime().connect("samples");
}

void BattleStart::authenticationFailed(wire::Reason) { trouble_ = "The server doesn't know this account"; }

void BattleStart::disconnected() {
    if (trouble_.empty() && !Tess::BCS) trouble_ = "The server can't be reached";
}

void BattleStart::gui() {
    if (!trouble_.empty() && !Tess::BCS) gui::label({20, 20, 600, 40}, trouble_);
}

void BattleStart::connected() {
    if (!Tess::BCS) realtime().joinOrCreateRoom("ground", {});    // else the battle comes back by itself
}

void BattleStart::roomJoined() {
    if (!Tess::BCS) world().add("HUDMob");
}

}
