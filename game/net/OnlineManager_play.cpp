#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/net/PasswordRequest.h"
#include "game/net/enterRoom.h"
#include "game/net/matchmaking.h"
#include "game/net/playerProperties.h"
#include "game/net/tellWhy.h"
#include "game/platform/IPlatform.h"
#include "game/progress/MissionBox.h"
#include "game/progress/TaskDesc.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"

// OnlineManager's ways into a room.
namespace tess {

namespace {

constexpr const char* watchedRoomKey = "watchedRoom";    // setting

std::string purposeOf(GameType type, MapId map) { return formatText("{0} on {1}", static_cast<int>(type), map); }

}

// New rooms

void OnlineManager::createRoom(const RoomsInfo& wanted, bool offline) {
    begin(Process::play);
    search_ = {};
    startRoutine(_CreateRoom({wanted.type(), wanted.roomMapNumber, offline, wanted.roomPassword}));
}

void OnlineManager::createPrivate(const std::string& playerName, int gameType, int mapId, const std::string& password,
                                  bool isSpectator) {
    begin(Process::play);
    search_ = {};
    startRoutine(_CreateRoom({static_cast<GameType>(gameType), noMapYet, false, password, playerName, mapId, isSpectator}));
}

void OnlineManager::createSquad(const std::string& playerName) {
    NewRoom squad{GameType::teams, noMapYet, false, "", playerName, static_cast<int>(SubGameType::squad), 0, true};
    squad.purpose = "@squad";
    // A friend's squad that still waits for players is joined first.
    auto fits = [](const RoomsInfo& room) {
        return room.isSquad && room.roomMapNumber == noMapYet && room.roomPassword.empty() && room.gameWithFriends;
    };
    // The friends may have begun their battle in the meantime.
    auto accepts = [](const RoomsInfo& room) {
        return room.type() == GameType::teams && room.roomType == static_cast<int>(SubGameType::squad);
    };
    playWhere(fits, [squad] { return squad; }, accepts);
}

Routine OnlineManager::_CreateRoom(NewRoom room) {
    logInfo(formatText("New server, gameType={0} mapNum={1}", static_cast<int>(room.type), room.map));
    if (!room.offline && !realtime().connected()) co_await _Connect();

    auto map = make<TempMap>();
    map->GameType = room.type;
    map->Id = room.map;
    map->CreatedGame = true;
    map->privateRoom = !room.password.empty();
    if (room.type == GameType::mission) {
        MissionBox::FindMissionById(static_cast<int>(-room.map)).putInto(*map);
        room.subType = static_cast<int>(map->missionType);
    } else if (const BuiltInMap* known = Tess::OH->findMapInfo(room.map)) {
        map->mapName = known->sceneName;
    }

    RoomOptions options;
    options.lobbyKeys = {"m", "pw", "squad"};
    options.properties = {{"m", room.map == noMapYet ? Value() : Value(room.map)},
                          {"mcfg", map->missionConfig.empty() ? Value() : Value(map->missionConfig)},
                          {"spectator", room.spectators > 0 ? Value(Tess::SN->playerUID) : Value()},
                          {"squad", room.isSquad ? Value(true) : Value()}};
    if (room.type == GameType::clanwar) {
        options.properties.set("pw", room.password);
    } else if (!room.password.empty()) {
        options.properties.set("pw", "*");
        options.password = room.password;
    }
    options.purpose = room.purpose;
    // The relay knows no maps and would lead back into a room that can't be played. All players who had to leave such a room
    // ask for the same new purpose, so they still meet. A stranger can keep wrong rooms for these purposes, too, so in the end
    // the player gets a room of his own.
    constexpr int mostDetours = 2;
    if (detours_ > mostDetours)
        options.purpose.clear();
    else if (!room.purpose.empty() && detours_ > 0)
        options.purpose += formatText(" after {0}", detours_);
    options.maximum =
        roomLimit(Tess::OH->mapTable, room.map, room.subType, !room.password.empty(), newGamePlayersMax + room.spectators);

    if (room.offline) realtime().setOfflineMode(true);
    auto isTaken = [&](const std::string& name) {
        return std::any_of(rooms.begin(), rooms.end(), [&](const RoomsInfo& other) { return other.name == name; });
    };
    std::string name;
    do name = roomName(room.type, room.subType, Tess::GPS->playerLevel, room.name);
    while (isTaken(name));
    if (room.spectators > 0) settings().set(watchedRoomKey, name);
    realtime().player().set(playerProperties());
    const bool isAsked = enterRoom(map, [&] { return realtime().joinOrCreateRoom(name, options); });
    if (!isAsked) end(Localize::create_room_failed);
}

// A changed master could name anybody as the spectator, so the player's own wish must be known here as well.
bool OnlineManager::watches() {
    const Ref<NetworkRoom> room = realtime().room();
    const std::string self = realtime().player().nickname;
    const bool isOwnWish = realtime().offlineMode() || (room && settings().getText(watchedRoomKey) == room->name());
    return room && isOwnWish && !self.empty() && room->properties["spectator"].as<std::string>("") == self;
}

void OnlineManager::createFailed(wire::Reason reason) {
    logWarning(std::string("no room was created: ") + wire::textOf(reason));
    end(Localize::create_room_failed);
}

void OnlineManager::end(const std::string& message) {
    Tess::GPS->printMessage(message, Color(1, 0, 0, 1));
    SystemMessages::tellInMenu(message);
    EndAllActivity();
}

// Rooms of others

void OnlineManager::joinRoom(const RoomsInfo& room) {
    begin(Process::play);
    search_ = {};
    startRoutine(_JoinRoom(room));
}

void OnlineManager::joinRoom(const std::string& name, const std::string& password) {
    auto room = std::find_if(rooms.begin(), rooms.end(), [&](const RoomsInfo& room) { return room.name == name; });
    if (room == rooms.end()) return end(Localize::connect_failed);
    RoomsInfo wanted = *room;
    wanted.roomPassword = password;
    joinRoom(wanted);
}

void OnlineManager::ShowPasswordRequest(const RoomsInfo& room) {
    for (const Ref<PasswordRequest>& dialog : world().all<PasswordRequest>(true)) return dialog->ask(room);
}

Routine OnlineManager::_JoinRoom(RoomsInfo room) {
    if (!realtime().connected()) co_await _Connect();
    auto map = make<TempMap>();
    map->GameType = room.type();
    map->privateRoom = !room.roomPassword.empty();
    joining_ = room.name;
    realtime().player().set(playerProperties());
    const bool isAsked = enterRoom(map, [&] { return realtime().joinRoom(room.name, room.roomPassword); });
    if (!isAsked) end(Localize::connect_failed);
}

void OnlineManager::joinFailed(wire::Reason reason) {
    logWarning("the room " + joining_ + " wasn't joined: " + wire::textOf(reason));
    if (!search_) return end(tellWhy(reason));
    stopRoutines();
    _gameOfflineTest = false;
    refused_.insert(joining_);
    startRoutine(search_());
}

// Searches

void OnlineManager::search(std::function<Routine()> request, Fits accepts) {
    refused_.clear();
    detours_ = tries_ = 0;
    search_ = std::move(request);
    accepts_ = std::move(accepts);
    startRoutine(search_());
}

// A search outlives a minute without a line, with a try each second. The relay's own refusals count only a few times.
void OnlineManager::searchAgain() {
    constexpr int mostRefusals = 5, mostTries = 60;
    if (_process == Process::connect) return EndAllActivity();
    if (!search_ || tries_ >= (realtime().farewell() ? mostRefusals : mostTries)) return end(Localize::connect_failed);
    if (gameTime() < nextTry_) return;
    nextTry_ = gameTime() + 1;
    ++tries_;
    stopRoutines();
    startRoutine(search_());
}

// The relay leads players with the same purpose together, and a stranger can give any room that purpose. A room from the list may
// have changed, too, and the player may have given the room up before. A new room has only one member.
bool OnlineManager::looksFor(const NetworkRoom& room) {
    const Ref<OnlineManager> manager = instance();
    const int members = static_cast<int>(room.players().size());
    return !manager || !manager->search_ || members == 1 ||
           (!givenUp_.contains(room.name()) &&
            manager->accepts_(readRoom({room.name(), members, room.maximum(), room.properties})));
}

bool OnlineManager::giveUp(const std::string& room) {
    givenUp_.insert(room);
    const Ref<OnlineManager> manager = instance();
    if (!manager) return false;
    manager->EndAllActivity();
    if (!manager->search_) return false;
    ++manager->detours_;
    manager->startRoutine(manager->search_());
    return true;
}

List<RoomsInfo> OnlineManager::candidates() const {
    List<RoomsInfo> open = rooms;
    std::erase_if(open, [&](const RoomsInfo& room) { return refused_.contains(room.name) || givenUp_.contains(room.name); });
    return open;
}

Routine OnlineManager::connectFirst() {
    if (!realtime().connected()) co_await _Connect();
    while (!realtime().roomList()) co_await nextFrame();
    CreateRoomList();
}

Routine OnlineManager::waitForRoom() {
    while (!realtime().room()) co_await nextFrame();
    logInfo("in the room " + realtime().room()->name());
}

void OnlineManager::QuickPlay() { QuickPlayType(static_cast<int>(GameType::hide), any, false); }

void OnlineManager::QuickPlayType(int gameType, int mapIndex, bool offline) {
    _gameType = gameType;
    _mapIndex = mapIndex;
    _gameOfflineTest = offline;
    const auto [type, map] = quickWish();
    search([this] { return _QuickPlay(); }, [=](const RoomsInfo& room) { return isOpenBattle(room, type, map); });
}

std::pair<std::optional<GameType>, std::optional<MapId>> OnlineManager::quickWish() const {
    return {_gameType == any ? std::nullopt : std::optional(static_cast<GameType>(_gameType)),
            _mapIndex == any ? std::nullopt : std::optional<MapId>(_mapIndex)};
}

Routine OnlineManager::_QuickPlay() {
    const auto [type, map] = quickWish();
    // Only the infection has bots for new players.
    const bool isNew = type == GameType::hide && Tess::GPS->glory < Tess::GPS->minimumGloryForOnline;
    if (isNew || _gameOfflineTest) {
        playWithBots(type.value_or(GameType::hide), map);
        co_return;
    }
    begin(Process::quickPlay);
    Tess::SS->SendStat("fastgame");
    co_await connectFirst();

    List<RoomsInfo> open = candidates();
    std::sort(open.begin(), open.end(), isFuller);
    QuickChoice choice = chooseRoom(open, type, map, Tess::GPS->playerLevel);
    if (choice.room) {
        logInfo("_QuickPlay SUCCESS " + choice.room->name);
        co_await _JoinRoom(*choice.room);
    } else {
        auto maps = Tess::OH->mapTable.supporting(choice.type);
        if (!map && maps.empty()) {
            end(Localize::create_room_failed);
            co_return;
        }
        logInfo("_QuickPlay no rooms");
        NewRoom room{choice.type, map ? *map : anyOf(maps)->Id};
        room.purpose = purposeOf(choice.type, map.value_or(any));
        co_await _CreateRoom(room);
    }
    co_await waitForRoom();
}

// Plays in an offline room, which the battle fills with bots.
void OnlineManager::playWithBots(GameType type, std::optional<MapId> map) {
    if (!map) {
        for (const BuiltInMap& known : Tess::OH->mapTable.maps) {
            if (!(known.gameTypesFlags >> static_cast<int>(type) & 1)) continue;
            map = known.Id;
            if (randomFloat(0, 1) > 0.5f) break;
        }
    }
    if (!map) return end(Localize::create_room_failed);
    RoomsInfo wanted;
    wanted.gameType = static_cast<uint16_t>(type);
    wanted.roomMapNumber = *map;
    createRoom(wanted, true);
}

void OnlineManager::playWhere(Fits fits, std::function<NewRoom()> otherwise, Fits accepts) {
    search([=, this] { return _playWhere(fits, otherwise); }, std::move(accepts));
}

Routine OnlineManager::_playWhere(Fits fits, std::function<NewRoom()> otherwise) {
    begin(Process::play);
    co_await connectFirst();
    const List<RoomsInfo> open = candidates();
    if (const RoomsInfo* chosen = chooseMeeting(open, fits)) {
        co_await _JoinRoom(*chosen);
    } else {
        NewRoom room = otherwise();
        if (room.map == noMapYet && !room.isSquad) {
            end(Localize::create_room_failed);
            co_return;
        }
        co_await _CreateRoom(room);
    }
    co_await waitForRoom();
}

OnlineManager::NewRoom OnlineManager::roomOf(const MissionDesc& mission) {
    NewRoom room{GameType::mission, -mission.id, mission.offline};
    room.purpose = purposeOf(room.type, room.map);
    return room;
}

void OnlineManager::PlayMission(const MissionDesc& mission) {
    NewRoom room = roomOf(mission);
    if (mission.offline) {    // a mission for one player
        begin(Process::play);
        search_ = {};
        startRoutine(_CreateRoom(room));
        return;
    }
    auto fits = [map = room.map](const RoomsInfo& other) {
        return other.type() == GameType::mission && other.roomMapNumber == map;
    };
    playWhere(fits, [room] { return room; }, fits);
}

bool OnlineManager::isAtWar(int clan) const {
    return std::ranges::any_of(rooms, [clan](const RoomsInfo& room) {
        return room.type() == GameType::clanwar && room.freePlaces() >= 2 && isWarOf(room.roomPassword, clan);
    });
}

void OnlineManager::PlayClanWar(const RoomsInfo& wanted, int ownClan, int otherClan) {
    auto fits = [this, map = wanted.roomMapNumber, ownClan, otherClan](const RoomsInfo& room) {
        const bool isCalled = otherClan == 0 && isAtWar(ownClan);
        return room.type() == GameType::clanwar && isOpenTo(room.roomPassword, ownClan, otherClan) &&
               (map == any || room.roomMapNumber == map) && (!isCalled || isWarOf(room.roomPassword, ownClan));
    };
    auto create = [map = wanted.roomMapNumber, ownClan, otherClan] {
        NewRoom room{GameType::clanwar, map == any ? Tess::OH->randomMap(GameType::clanwar) : map, false,
                     clanWarCode(ownClan, otherClan)};
        // Two clans that challenge each other meet, even with different maps. So do two clans that challenge any opponent.
        const auto [lower, higher] = std::minmax(ownClan, otherClan);
        room.purpose = otherClan == 0 ? "war of any" : formatText("war of {0} and {1}", lower, higher);
        return room;
    };
    auto accepts = [ownClan, otherClan](const RoomsInfo& room) {
        return room.type() == GameType::clanwar && room.roomMapNumber != noMapYet &&
               isOpenTo(room.roomPassword, ownClan, otherClan);
    };
    playWhere(fits, create, accepts);
}

void OnlineManager::PlayTask(const TaskDesc& task) {
    const bool killsPlayers = task.Type == TaskType::killNPlayers || task.Type == TaskType::gainBonus;
    const GameType type = killsPlayers ? GameType::shooter : GameType::survival;
    auto fits = [type](const RoomsInfo& room) { return room.type() == type && room.roomPassword.empty(); };
    MissionBox::updateMissions();
    // Tasks and missions number their goals alike.
    auto create = [killsPlayers, type, goal = static_cast<MissionType>(task.Type)] {
        const std::optional<MissionDesc> mission = killsPlayers ? std::nullopt : MissionBox::RandomMission(goal);
        // Friends with the same task play together, so a mission for one player is no choice.
        NewRoom room = mission && !mission->offline ? roomOf(*mission) : NewRoom{type, Tess::OH->randomMap(type)};
        room.purpose =
            room.type == GameType::mission ? formatText("task {0}", static_cast<int>(goal)) : purposeOf(type, any);
        return room;
    };
    auto accepts = [fits, goal = static_cast<MissionType>(task.Type)](const RoomsInfo& room) {
        const bool isMission = room.type() == GameType::mission && room.roomMapNumber != noMapYet;
        return isMission ? MissionBox::FindMissionById(static_cast<int>(-room.roomMapNumber)).type == goal
                         : fits(room) && room.roomMapNumber != noMapYet;
    };
    playWhere(fits, create, accepts);
}

// "map Yard" makes a room on the map "Yard".
void OnlineManager::CMD_map(const List<std::string>& words) {
    const BuiltInMap* map = Tess::OH->findMapInfo(words[1]);
    if (!map) return;
    RoomsInfo wanted;
    int types = map->gameTypesFlags & 0xFFFF;
    wanted.gameType =
        static_cast<uint16_t>(types ? std::countr_zero(static_cast<unsigned>(types)) : static_cast<int>(GameType::shooter));
    wanted.roomMapNumber = map->Id;
    createRoom(wanted, false);
}

}
