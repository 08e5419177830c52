#include "game/battle/Bots.h"

#include "engine/base/Random.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/BotPlayer.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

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

void Bots::describe(Describe<Bots>&) {}

void Bots::created() { battle_ = get<Battle>(); }

const std::vector<Ref<NetworkPlayer>>& Bots::all() {
    std::erase_if(_bots, [](const Ref<NetworkPlayer>& bot) { return !bot; });
    return _bots;
}

std::vector<Ref<PlayerScript>> Bots::own() const {
    std::vector<Ref<PlayerScript>> avatars;
    for (const Ref<NetworkPlayer>& bot : _bots) {
        Ref<PlayerScript> avatar = bot ? bot->avatar.as<PlayerScript>() : nullptr;
        if (avatar && avatar->runsHere()) avatars.push_back(avatar);
    }
    return avatars;
}

std::vector<Ref<NetworkPlayer>> Bots::broughtBy(const NetworkPlayer& member) const {
    std::vector<Ref<NetworkPlayer>> his;
    std::ranges::copy_if(_bots, std::back_inserter(his), [&](const Ref<NetworkPlayer>& bot) {
        const Ref<BotPlayer> player = bot.as<BotPlayer>();
        return player && player->realOwner == member;
    });
    return his;
}

int Bots::most() const {
    const BuiltInMap* row = Tess::OH ? Tess::OH->mapTable.find(world().activeScene()) : nullptr;
    if (!row) return usualBots;
    return realtime().offlineMode() ? row->countBotToSpawnOffline : row->botsOnOnePlayer;
}

void Bots::begin() { startRoutine(InvokeSpawnBot()); }

Routine Bots::InvokeSpawnBot() {
    for (;;) {
        co_await seconds(static_cast<float>(randomInt(3, 6)));
        const bool isPrivate = Tess::OH && Tess::OH->tempMap && Tess::OH->tempMap->privateRoom;
        if (battle_->tutorialGO || isPrivate || static_cast<int>(own().size()) >= most()) co_return;
        if (rules().takesBots()) spawn(1);
    }
}

Ref<PlayerScript> Bots::spawn(int team) {
    const Asset<BotConfig> config = Tess::GPS ? Tess::GPS->botConfig : nullptr;
    if (!config || config->botNames.empty() || !Tess::IS || !Tess::ASS5) return {};
    const std::optional<BotLook> look = chooseLook(config->allowedListCharacters, *battle_);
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
std::string Bots::GetName() const {
    const List<std::string>& all = Tess::GPS->botConfig->botNames;
    std::vector<std::string> free;
    std::ranges::copy_if(all, std::back_inserter(free), [&](const std::string& name) {
        return std::ranges::none_of(battle_->playersInfo,
                                    [&](const PlayerInfo& row) { return row.pp && nameOf(*row.pp) == name; });
    });
    return free.empty() ? anyOf(all) : anyOf(free);
}

bool Bots::add(NetworkPlayer& bot, bool isMine) {
    const bool isNew = std::ranges::find(_bots, Ref(bot)) == _bots.end();
    if (isNew) _bots.push_back(bot);
    if (Ref<NetworkRoom> room = realtime().room()) {
        if (isMine)
            room->set({{bot.nickname, bot.properties}});
        else
            bot.properties.merge(room->properties[bot.nickname].as<Table>({}));
    }
    // Another client could give its bot the name of a player.
    if (const Asset<BotConfig> config = !isMine && Tess::GPS ? Tess::GPS->botConfig : nullptr) {
        const List<std::string>& names = config->botNames;
        if (!names.empty() && std::ranges::find(names, nameOf(bot)) == names.end())
            bot.properties.set("@name", names.front());
    }
    return isNew;
}

bool Bots::remove(const Ref<NetworkPlayer>& bot) {
    if (!bot || std::erase(_bots, bot) == 0) return false;
    const Ref<NetworkRoom> room = realtime().room();
    if (!room) return true;    // the bot may come back with the connection
    battle_->lastLives.erase(bot->nickname);
    if (realtime().player().isMaster()) room->set({{bot->nickname, nullptr}});
    return true;
}

// Only the member who runs a bot may write about it.
std::vector<Bots::News> Bots::read(const Table& changes, const Ref<NetworkPlayer>& writer) const {
    if (!writer || writer->isLocal()) return {};
    std::vector<News> news;
    for (const auto& [key, value] : changes) {
        if (!key.starts_with(BotPlayer::prefix) || value.empty()) continue;
        const auto bot =
            std::ranges::find_if(_bots, [&](const Ref<NetworkPlayer>& each) { return each && each->nickname == key; });
        if (bot == _bots.end() || bot->as<BotPlayer>()->realOwner != writer) continue;
        news.push_back({*bot, value.as<Table>({})});
        (*bot)->properties.merge(news.back().changes);
    }
    return news;
}

}
