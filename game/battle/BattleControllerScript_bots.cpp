#include "engine/base/Random.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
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

// Names that nobody in the room has. A name leaves this list when a bot with it has joined.
std::vector<std::string>& freeNames() {
    static auto& names = *new std::vector<std::string>;
    return names;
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
    if (!config || config->botNames.empty() || config->allowedListCharacters.empty() || !Tess::IS || !Tess::ASS5) return {};
    const List<int>& allowed = config->allowedListCharacters;
    const int character = anyOf(allowed);
    if (character < 0 || static_cast<size_t>(character) >= Tess::IS->characters.size()) return {};
    const CharacterParamsObj& who = *Tess::IS->characters[character];
    const Table properties{{"@select_char", static_cast<int16_t>(who.id)},
                           {"@name", GetName()},
                           {"@skin", who.appearanceObj[0]->skin->id},
                           {"@clothes", Tess::GPS->GetClothCharacterNew(character, 0)},
                           {"@person", randomInt(1, 10000)},
                           {"@team", 1}};
    const SpawnPlace place = rules().placeFor(team);
    Ref<Object> made = realtime().create(Tess::ASS5->playerModel->root().name(), place.position, place.rotation,
                                         std::vector<Value>{team, properties});
    Ref<PlayerScript> avatar = made ? made->get<PlayerScript>() : nullptr;
    if (avatar) avatar->Init();
    return avatar;
}

std::string BattleControllerScript::GetName() {
    std::vector<std::string>& names = freeNames();
    if (names.empty()) names.assign(Tess::GPS->botConfig->botNames.begin(), Tess::GPS->botConfig->botNames.end());
    return anyOf(names);
}

void BattleControllerScript::takeName(const NetworkPlayer& player) { std::erase(freeNames(), nameOf(player)); }

void BattleControllerScript::ReturnName(const NetworkPlayer& bot) {
    std::vector<std::string>& names = freeNames();
    const std::string name = nameOf(bot);
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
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
    if (isNew) playerJoined(*bot);
}

void BattleControllerScript::DropBot(const Ref<NetworkPlayer>& bot, bool) {
    if (!bot || std::erase(_bots, bot) == 0) return;
    playerLeft(*bot);
    Ref<NetworkRoom> room = realtime().room();
    if (room && realtime().player().isMaster()) room->set({{bot->nickname, nullptr}});
}

}
