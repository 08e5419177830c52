#include "engine/base/Random.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

// The bots that this client brings into the battle, and the players that represent all bots of the room.
namespace tess {

namespace {

constexpr int usualBots = 2;

std::string nameOf(const NetworkPlayer& player) { return strip(player.properties["@name"].as<std::string>("")); }

// A character with one of its looks, chosen among those that no avatar of the battle wears.
struct BotLook {
    int character = 0, look = 0;
    int skin() const { return Tess::IS->characters[character]->appearanceObj[look]->skin->id; }
    std::string clothes() const { return Tess::GPS->GetClothCharacterNew(character, look); }
};

std::optional<BotLook> chooseLook(const List<int>& characters, const PlayersTable& players) {
    std::vector<BotLook> all, free;
    for (int character : characters) {
        if (character < 0 || static_cast<size_t>(character) >= Tess::IS->characters.size()) continue;
        const auto looks = static_cast<int>(Tess::IS->characters[character]->appearanceObj.size());
        for (int look = 0; look < looks; ++look) all.push_back({character, look});
    }
    std::ranges::copy_if(all, std::back_inserter(free), [&](const BotLook& look) {
        return std::ranges::none_of(players.playersInfo, [&](const PlayerInfo& row) {
            return row.ps && row.ps->playerSkin == look.skin() && row.ps->looks->playerClothes == look.clothes();
        });
    });
    if (all.empty()) return {};
    return anyOf(free.empty() ? all : free);
}

}

int BattleControllerScript::mostBots() const {
    const BuiltInMap* row = Tess::OH ? Tess::OH->mapTable.find(world().activeScene()) : nullptr;
    if (!row) return usualBots;
    return realtime().offlineMode() ? row->countBotToSpawnOffline : row->botsOnOnePlayer;
}

Routine BattleControllerScript::InvokeSpawnBot() {
    for (;;) {
        co_await seconds(static_cast<float>(randomInt(3, 6)));
        const bool isPrivate = Tess::OH && Tess::OH->tempMap && Tess::OH->tempMap->privateRoom;
        if (tutorialGO || isPrivate || static_cast<int>(ownBots().size()) >= mostBots()) co_return;
        if (rules().takesBots()) SpawnBot(1);
    }
}

Ref<PlayerScript> BattleControllerScript::SpawnBot(int team) {
    const Asset<BotConfig> config = Tess::GPS ? Tess::GPS->botConfig : nullptr;
    if (!config || config->botNames.empty() || !Tess::IS || !Tess::ASS5) return {};
    const std::optional<BotLook> look = chooseLook(config->allowedListCharacters, *this);
    if (!look) return {};
    const Table properties{{"@select_char", static_cast<int16_t>(Tess::IS->characters[look->character]->id)},
                           {"@name", GetName()},
                           {"@skin", look->skin()},
                           {"@clothes", look->clothes()},
                           {"@person", randomInt(1, 10000)},
                           {"@team", 1}};
    const Vector3 place = rules().respawnPlaceForTeam(team);
    Ref<Object> made = realtime().create(Tess::ASS5->playerModel->root().name(), place, turnAt(place).value_or(noRotation),
                                         std::vector<Value>{team, properties});
    Ref<PlayerScript> avatar = made ? made->get<PlayerScript>() : nullptr;
    if (avatar) avatar->Init();
    return avatar;
}

// A name that nobody in the room has, as long as there are enough.
std::string BattleControllerScript::GetName() const {
    const List<std::string>& all = Tess::GPS->botConfig->botNames;
    std::vector<std::string> free;
    std::ranges::copy_if(all, std::back_inserter(free), [&](const std::string& name) {
        return std::ranges::none_of(playersInfo, [&](const PlayerInfo& row) { return row.pp && nameOf(*row.pp) == name; });
    });
    return free.empty() ? anyOf(all) : anyOf(free);
}

std::vector<Ref<PlayerScript>> BattleControllerScript::ownBots() const {
    std::vector<Ref<PlayerScript>> bots;
    for (const Ref<NetworkPlayer>& bot : _bots) {
        Ref<PlayerScript> avatar = bot ? bot->avatar.as<PlayerScript>() : nullptr;
        if (avatar && avatar->runsHere()) bots.push_back(avatar);
    }
    return bots;
}

void BattleControllerScript::SyncBot(const Ref<NetworkPlayer>& bot, bool isMine) {
    if (!bot) return;
    bool isNew = std::find(_bots.begin(), _bots.end(), bot) == _bots.end();
    if (isNew) _bots.push_back(bot);
    if (Ref<NetworkRoom> room = realtime().room()) {
        if (isMine)
            room->set({{bot->nickname, bot->properties}});
        else
            bot->properties.merge(room->properties[bot->nickname].as<Table>({}));
    }
    // Another client could give its bot the name of a player.
    if (const Asset<BotConfig> config = !isMine && Tess::GPS ? Tess::GPS->botConfig : nullptr) {
        const List<std::string>& names = config->botNames;
        if (!names.empty() && std::ranges::find(names, nameOf(*bot)) == names.end())
            bot->properties.set("@name", names.front());
    }
    if (isNew) playerJoined(*bot);
}

void BattleControllerScript::DropBot(const Ref<NetworkPlayer>& bot, bool) {
    if (!bot || std::erase(_bots, bot) == 0) return;
    playerLeft(*bot);
    Ref<NetworkRoom> room = realtime().room();
    if (!room) return;    // the bot may come back with the connection
    lastLives.erase(bot->nickname);
    if (realtime().player().isMaster()) room->set({{bot->nickname, nullptr}});
}

}
