#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/GUIConsole.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/net/OnlineManager.h"
#include "game/net/matchmaking.h"
#include "game/net/tellWhy.h"
#include "game/progress/MissionBox.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "game/world/WorldHolderScript.h"

// The road from a joined room to its battle. The room's property "m" holds the number of the map.
namespace tess {

namespace {

MapId mapOf(const Table& properties) { return properties["m"].as<MapId>(noMapYet); }

}

void ObjectsHolderScript::connected() { logInfo("connected to the realtime service"); }
void ObjectsHolderScript::disconnected() { logInfo("disconnected from the realtime service"); }
void ObjectsHolderScript::connectionFailed(int cause) {
    logInfo("the realtime connection failed, cause " + std::to_string(cause));
}
void ObjectsHolderScript::joinFailed(wire::Reason reason) { Tess::GPS->printMessage(tellWhy(reason), Color(1, 0, 0, 1)); }
void ObjectsHolderScript::createFailed(wire::Reason) {
    Tess::GPS->printMessage(Localize::create_room_failed, Color(1, 0, 0, 1));
}

void ObjectsHolderScript::roomJoined() {
    if (Tess::BCS && Tess::BCS->isReconnecting) return;    // the battle goes on
    const NetworkRoom& room = *realtime().room();
    if (!OnlineManager::looksFor(room)) return giveUpRoom("the room " + room.name() + " is for something else");
    if (mapOf(room.properties) != noMapYet)
        StartGameLevel();
    else
        world().load("Lobby");
}

void ObjectsHolderScript::StartGameLevel() {
    if (realtime().room() && tempMap) startRoutine(startLevel(tempMap));
}

// Completes the map of the matchmaking by the room's properties. False for a map that this client doesn't have.
bool ObjectsHolderScript::readMap(TempMap& map) const {
    const NetworkRoom& room = *realtime().room();
    map.Id = mapOf(room.properties);
    if (realtime().offlineMode()) return true;    // offline, the map was filled in when the room was made
    map.GameType = typeOfRoom(room.name());
    const BuiltInMap* known = playableMap(map.GameType, map.Id);
    if (!known) return false;
    map.mapName = known->sceneName;
    if (map.GameType == GameType::mission) MissionBox::FindMissionById(static_cast<int>(-map.Id)).putInto(map);
    // A changed master could write other numbers for a mission that this client knows.
    if (map.missionConfig.empty()) map.missionConfig = room.properties["mcfg"].as<List<int>>({});
    return true;
}

Routine ObjectsHolderScript::startLevel(Asset<TempMap> map) {
    if (!readMap(*map)) {
        giveUpRoom("nobody here knows map " + std::to_string(map->Id) + " of the room " + realtime().room()->name());
        co_return;
    }
    if (pendingMap_ == map) co_return;    // its level is being loaded
    pendingMap_ = map;
    realtime().queueRunning = false;    // until the battle controller has started
    logInfo("Start game at MAP:" + std::to_string(map->Id));
    BeginLoading();
    co_await nextFrame();
    if (isStillIn(map)) startRoutine(loadLevel(map));
}

void ObjectsHolderScript::giveUpRoom(const std::string& why) {
    logError(why);
    const std::string room = realtime().room()->name();
    realtime().queueRunning = true;
    realtime().leaveRoom();
    EndLoading();
    if (OnlineManager::giveUp(room)) return;
    Tess::GPS->printMessage(Localize::connect_failed, Color(1, 0, 0, 1));
    SystemMessages::tellInMenu(Localize::connect_failed);
    if (world().activeScene() != "MainMenu") world().load("MainMenu");
}

// False when the player has left the room, or the room has changed its map, while the level loads.
bool ObjectsHolderScript::isStillIn(const Asset<TempMap>& map) {
    if (realtime().room() && tempMap == map) return true;
    if (pendingMap_ == map) {
        pendingMap_ = {};
        realtime().queueRunning = true;
        EndLoading();
    }
    return false;
}

Routine ObjectsHolderScript::loadLevel(Asset<TempMap> map) {
    if (Tess::console) Tess::console->ClearAll();
    TessAnalytics::SendStat("loadGameLevel");
    Tess::RM().UnloadASS2();
    Tess::SS->bundles.DownloadGameData(false);
    Tess::SS->require("Assets5");
    Tess::SS->require("Assets6");
    if (traitsOf(map->GameType).hasMonsters) Tess::SS->require("Assets7");
    while (Tess::SS->isPending() && isStillIn(map)) co_await nextFrame();

    // The room may change its map while the bundle is being fetched.
    std::string fetched;
    while (isStillIn(map) && fetched != map->mapName) {
        fetched = map->mapName;
        logInfo("Loading Map: " + std::to_string(map->Id));
        Tess::SS->bundles.downloadMap(fetched);
        while (Tess::SS->loadingMap() && isStillIn(map)) co_await nextFrame();
    }
    if (!isStillIn(map)) co_return;
    Tess::RM().loadWeapons();
    world().load(fetched);
    world().add("HUDMob");
    pendingMap_ = {};
    co_await nextFrame();
    if (!Tess::BCS && world().activeScene() == fetched) ServerError(Localize::file_failed, "HUDMob");
}

// Another map in the same room

void ObjectsHolderScript::AutoNextMap(MapId id, const List<std::string>& deletedKeys, const List<std::string>& resetKeys,
                                      const List<int>& values) {
    Ref<NetworkRoom> room = realtime().room();
    const BuiltInMap* map = mapTable.find(id);
    if (!map) logError("there is no map " + std::to_string(id) + " to go on with");
    if (!map || !room || !realtime().player().isMaster()) return;
    Table changes;
    for (const std::string& key : deletedKeys) {
        if (room->properties.contains(key)) changes.set(key, nullptr);
    }
    for (size_t i = 0; i < resetKeys.size(); ++i) {
        if (room->properties.contains(resetKeys[i])) changes.set(resetKeys[i], values[i]);
    }
    changes.set("m", id);
    changes.set(WorldHolderScript::changesKey, nullptr);
    logInfo("AutoNextMap");
    room->setMaximum(map->playersMax);
    room->set(changes);
    realtime().flush();
    BeginLoading();
}

void ObjectsHolderScript::roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) {
    const bool isOwn = writer && writer->isLocal();
    if (changes.contains("m") && (isOwn || rules().mayMoveOn())) followRoom();
}

bool ObjectsHolderScript::hasMovedOn() const {
    return Tess::BCS && tempMap && realtime().room() && mapOf(realtime().room()->properties) != tempMap->Id;
}

void ObjectsHolderScript::followRoom() {
    if (hasMovedOn()) switchMap();
}

void ObjectsHolderScript::switchMap() {
    realtime().removeOwnCalls();
    realtime().destroyOwn();
    realtime().flush();
    Tess::BCS->gameProcess = Battle::GameProcess::end;
    tempMap->Id = mapOf(realtime().room()->properties);
    // The master's line died with the START of a friends' room, so the others are still in the lobby.
    if (tempMap->Id == noMapYet) return world().load("Lobby");
    BeginLoading();
    logInfo("OH::_AutoNextMap");
    if (const BuiltInMap* next = mapTable.find(tempMap->Id)) tempMap->mapName = next->sceneName;
    StartGameLevel();
}

}
