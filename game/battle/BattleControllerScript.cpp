#include "game/battle/BattleControllerScript.h"

#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/graphics/drawing.h"
#include "engine/input/TouchController.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/Bots.h"
#include "game/battle/Reconnection.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/core/packs.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/OnlineManager.h"
#include "game/player/PlayerScript.h"
#include "game/player/Spectator.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/ui/SystemMessages.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float loadingTimeout = 90;
constexpr float countPlayersDeltaTime = 2;

Asset<TempMap> currentMap() { return Tess::OH ? Tess::OH->tempMap : nullptr; }

}

void GameTypeConfig::describe(Describe<GameTypeConfig>& config) {
    config.field("gametype", &GameTypeConfig::gametype)
        .field("damegeDelay", &GameTypeConfig::damegeDelay)
        .field("gameMaxTime", &GameTypeConfig::gameMaxTime)
        .field("config", &GameTypeConfig::config);
}

void BattleControllerScript::describe(Describe<BattleControllerScript>& battle) {
    battle.field("gameTypeConfig", &BattleControllerScript::gameTypeConfig)
        .field("tc", &BattleControllerScript::tc)
        .field("spectator", &BattleControllerScript::spectatorTemplate)
        .field("KOOFICIENTBONUSESCALCULATE", &BattleControllerScript::KOOFICIENTBONUSESCALCULATE)
        .field("ps", &BattleControllerScript::ps)
        .field("NO", &BattleControllerScript::NO)
        .method("EnterGame", &BattleControllerScript::EnterGame)
        .method("ExitGame", &BattleControllerScript::ExitGame)
        .method("ExitToMainMenu", &BattleControllerScript::ExitToMainMenu)
        .method("Revive", &BattleControllerScript::Revive)
        .method("PlayerBanned", &BattleControllerScript::PlayerBanned)
        .method("SpawnBot", &BattleControllerScript::SpawnBot)
        .method("AskForRecords", &BattleControllerScript::AskForRecords)
        .method("CancelPending", &BattleControllerScript::CancelPending)
        .method("giveUp", &BattleControllerScript::giveUp);
}

bool BattleControllerScript::isInert() const { return object().name() == "GameController"; }

void BattleControllerScript::created() {
    if (isInert()) {
        setEnabled(false);
        if (battleCamera) battleCamera->setActive(false);
        return;
    }
    bots_ = object().add<Bots>();
    reconnection_ = object().add<Reconnection>();
    reconnection_->whenBack = [self = Ref(*this)] { self->goOn(); };
    realtime().listeners.add(*this);
    Tess::BCS = *this;
    RebuildPlayersTable(true);
}

void BattleControllerScript::destroyed() {
    Tess::release(Tess::BCS, *this);
    realtime().listeners.remove(*this);
}

void BattleControllerScript::start() {
    if (isInert()) return;
    gameProcess = GameProcess::start;
    if (Tess::IS) bonusCounters.earned.assign(Tess::IS->bonusParams.size(), 0);
    if (Asset<TempMap> map = currentMap()) gameType = map->GameType;
    for (const GameTypeConfig& config : gameTypeConfig) {
        if (config.gametype != gameType) continue;
        damegeDelay = config.damegeDelay;
        _gameMaxTime = config.gameMaxTime;
        break;
    }
    gameMode = traitsOf(gameType).mode;
    placeBattleCamera();
    realtime().queueRunning = true;    // the queue was held back while the level was loading
    isLoadingWorldChanges = true;
    invoke("CancelPending", loadingTimeout);
    if (!makeHub()) return giveUp(Localize::connect_failed);
    bots_->begin();
}

// Creates this client's hub. Outside of rooms there is none yet, and the battle waits.
bool BattleControllerScript::makeHub() {
    try {
        const Ref<Object> hub = NO ? nullptr : realtime().create("NetworkObject", zero);
        if (hub) NO = hub->get<NetworkObjectScript>();
    } catch (const std::exception& error) {
        logError(std::string("the hub of this client can't be created: ") + error.what());
    }
    if (NO) NO->LoadMap();
    return NO || !realtime().room();
}

// Puts the camera where the map wants it. A map that can be opened alone has a camera of its own, which is switched off.
void BattleControllerScript::placeBattleCamera() {
    Ref<Object> place = Tess::WHS ? Tess::WHS->battleCameraPos : nullptr;
    if (!place) place = world().firstTagged("MainCamera");
    if (!place || !battleCamera || place == battleCamera) return;
    battleCamera->transform().setPose(place->transform().position(), place->transform().rotation());
    place->setActive(false);
}

void BattleControllerScript::CancelPending() {
    logError("Timeout: CancelPending");
    if (isLoadingWorldChanges && !realtime().offlineMode()) giveUp(Localize::connect_failed);
}

// Leaves for the menu, which shows the reason. Searches avoid this room from then on.
void BattleControllerScript::giveUp(const std::string& why) {
    if (Ref<NetworkRoom> room = realtime().room()) OnlineManager::giveUp(room->name());
    SystemMessages::tellInMenu(why);
    LoadMainMenu();
}

Asset<GameTypeConfigObject> BattleControllerScript::getGameTypeConfig() const {
    auto row = std::ranges::find(gameTypeConfig, gameType, &GameTypeConfig::gametype);
    return row == gameTypeConfig.end() ? nullptr : row->config;
}

// Beginning of play

// Does behind the loading screen what would hold up a frame of the battle. Several frames share the work.
bool BattleControllerScript::isPrepared() {
    if (isPrepared_ || !isSceneCovered() || !App::current().isDrawing()) return true;
    if (!prepareLooks()) return false;
    // The scene then takes back a part of the memory, so that the first frames needn't ask the system for it.
    if (!std::exchange(isTidy_, true))
        App::current().tidy();
    else
        isPrepared_ = sendScene();
    return false;
}

void BattleControllerScript::BeginGame() {
    Ref<NetworkPlayer> master = realtime().room() ? realtime().room()->master() : nullptr;
    logInfo("Enter Game: master - " + (master ? master->nickname : ""));
    cancel("CancelPending");
    RebuildPlayersTable(true);
    if (Tess::MM) Tess::MM->object().send("ChangeMusic", randomInt(1, 4));
    restartClock();
    beganAt_ = realTime();
    tellBattle(&BattleListener::battleBegan);
    if (!attachRules()) return giveUp(Localize::connect_failed);
    startRoutine(SyncPlayer());
}

// Adds the rules of the game type. False when this program doesn't have them, for example in a room of a newer version.
bool BattleControllerScript::attachRules() {
    const Asset<TempMap> map = currentMap();
    const char* name = traitsOf(gameType).controller;
    if (gameType == GameType::mission) name = missionController(map ? map->missionType : MissionType::none);
    const Type* rules = Type::find(name);
    if (!rules) {
        logError(formatText("there are no rules for the game type {0}: {1} is missing", static_cast<int>(gameType), name));
        return false;
    }
    gameTypeController = static_cast<GameTypeControllerBase&>(object().add(*rules));
    if (gameType == GameType::mission && map) gameTypeController->configure(map->missionConfig);
    enterAtOnce();
    gameTypeController->Initialize();
    NO->CatchUp();
    NO->AskForRecords();
    gameTypeController->BeginGame();
    return true;
}

// In the other game types the rules make the own avatar, some after a choice of sides.
void BattleControllerScript::enterAtOnce() {
    if (traitsOf(gameType).entersAtOnce && !gameTypeController->syncStart) EnterGame();
}

void BattleControllerScript::EnterGame() {
    if (battleCamera) battleCamera->setActive(false);
    const SpawnPlace place = rules().placeFor(-1);
    ps = CreatePlayer(place.position, place.rotation);
    gameProcess = GameProcess::game;
}

Ref<PlayerScript> BattleControllerScript::CreatePlayer(Vector3 position, Quaternion rotation) {
    if (OnlineManager::watches() && spectatorTemplate) {
        _spectator = copy(spectatorTemplate, position + up, rotation).get<Spectator>();
        tellBattle(&BattleListener::avatarEntered);
        tellBattle(&BattleListener::fightShown, false);
        return {};
    }
    if (_spectator) destroy(_spectator->owner());
    if (!Tess::ASS5 || !Tess::ASS5->playerModel) {
        logError("there is no pack with an avatar");
        return {};
    }
    Ref<Object> made = realtime().create(Tess::ASS5->playerModel->root().name(), position);
    Ref<PlayerScript> avatar = made ? made->get<PlayerScript>() : nullptr;
    if (!avatar) return {};
    avatar->Init();
    made->transform().setLocalRotation(rotation);
    return avatar;
}

Routine BattleControllerScript::SyncPlayer() {
    for (;;) {
        if (ps) ps->SynhronizePlayer();
        co_await seconds(1);
    }
}

bool BattleControllerScript::isSpectator() const { return bool(_spectator); }
int BattleControllerScript::playerId() const { return ps ? ps->onlineId : -1; }
int BattleControllerScript::ownPoints() const { return ps ? ps->points : 0; }

// Frame

void BattleControllerScript::update() {
    if (isLoadingWorldChanges) {
        const bool canBegin = isPrepared();
        if (isReconnecting || !NO || !NO->worldChangesLoaded || !canBegin) return;
        isLoadingWorldChanges = false;
        if (Tess::OH) Tess::OH->EndLoading();
        BeginGame();
        return;
    }
    constexpr const char* processes[] = {"start", "game", "restart", "end", "exit"};
    if (std::exchange(loggedProcess_, gameProcess) != gameProcess)
        logInfo(std::string("_gameProcess = ") + processes[static_cast<size_t>(gameProcess)]);
    const bool plays = gameProcess == GameProcess::game;
    if (realTime() - lastCountPlayersTime > countPlayersDeltaTime && (plays || gameProcess == GameProcess::start))
        RebuildPlayersTable(false);
    reconnection_->remember(ownAvatars());
    if (plays) reconnection_->waitForNews();
    if (!plays || ps) return;
    if (battleCamera) battleCamera->setActive(!_spectator);
    if (!_spectator && !isReconnecting) EndGame(EndGameType::netError, false);
}

std::vector<Ref<PlayerScript>> BattleControllerScript::ownAvatars() const {
    std::vector<Ref<PlayerScript>> avatars = bots_->own();
    if (ps) avatars.push_back(ps);
    return avatars;
}

// A phone stops programs in the background, so the avatar pauses. On other devices the battle goes on.
void BattleControllerScript::paused(bool on) {
    if (!ps || TessApp::detectPlatform() != PlatformType::Mobile) return;
    ps->paused = on;
    logInfo(on ? "AAAA pause!" : "ha ha not pause)))");
    if (on && tutorialGO) return ExitToMainMenu();    // reports its end
    if (on) ExitGame();
}

void BattleControllerScript::PlayerBanned(const std::string& userId) {
    if (userId != realtime().player().userId || Tess::BCS != *this) return;
    logWarning("Ban From server");
    ExitGame();
}

}
