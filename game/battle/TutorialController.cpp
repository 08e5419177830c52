#include "game/battle/TutorialController.h"

#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/input/TouchController.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/TutorialPawn.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/mapobjects/NewDoorScript.h"
#include "game/player/HidePlace.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/rules/HideConfigObject.h"
#include "game/server/GameParamsScript.h"
#include "game/weapons/WeaponWorld.h"

#include <algorithm>

namespace tess {

namespace {

enum Progress { begun = 0, jumps = 1, fires = 2, completed = 99 };    // the values are saved in the settings
constexpr int zombies = 0, people = 1;

}

void TutorialController::describe(Describe<TutorialController>& tutorial) {
    tutorial.field("doorScripts", &TutorialController::doorScripts)
        .field("doorOpen", &TutorialController::doorOpen)
        .field("hideP", &TutorialController::hideP)
        .field("objActive", &TutorialController::objActive)
        .field("finalFadeMul", &TutorialController::finalFadeMul)
        .field("step", &TutorialController::step_)
        .method("ShowJump", &TutorialController::ShowJump)
        .method("ShowZoom", &TutorialController::ShowZoom)
        .method("ShowFire", &TutorialController::ShowFire)
        .method("Hide", &TutorialController::Hide)
        .method("UnlockedHideExit", &TutorialController::UnlockedHideExit)
        .method("ShowTable", &TutorialController::ShowTable)
        .method("TakeWeapon", &TutorialController::TakeWeapon)
        .method("TeachGun", &TutorialController::TeachGun)
        .method("ReloadedGun", &TutorialController::ReloadedGun)
        .method("TeachEye", &TutorialController::TeachEye)
        .method("SetZombie", &TutorialController::SetZombie)
        .method("OpenDoor", &TutorialController::OpenDoor)
        .method("BlockDoor", &TutorialController::BlockDoor)
        .method("CloseDoor", &TutorialController::CloseDoor)
        .method("SetLockedExit", &TutorialController::SetLockedExit)
        .method("ClearText", &TutorialController::ClearText)
        .method("SpawnAmmo", &TutorialController::SpawnAmmo)
        .method("SpawnWeapon", &TutorialController::SpawnWeapon)
        .method("onCompleted", &TutorialController::onCompleted);
}

// Steps of the tutorial

void TutorialController::battleBegan() {
    instance = *this;
    Tess::BCS->tutorialGO = owner();
    character_ = std::exchange(Tess::GPS->playerCharacter, 0);    // every player learns with the same character
    mark(begun);
    say("ui_tutorial1");
    BlockDoor();
    SetLockedExit(true);
}

// Restores the player's character. The menu asks a player who hasn't chosen one yet.
void TutorialController::destroyed() {
    constexpr int undecided = -1;
    if (!character_ || !Tess::GPS) return;    // the program may be ending
    const bool hasChosen = std::ranges::count(Tess::GPS->playerCharacters, 1) > 1;
    Tess::GPS->playerCharacter = hasChosen ? *character_ : undecided;
}

void TutorialController::update() {
    constexpr int knife = 8;
    constexpr float aGlance = 0.05f;    // widths of the screen
    const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
    if (!avatar || !Tess::BCS->tc) return;
    markGoals(*avatar);
    switch (step_) {
    case look:
        looked_ += glm::length(Tess::BCS->tc->zone(TessInput::ZONE_FIRE)->dragDelta());
        if (looked_ < aGlance) return;
        step_ = walk;
        return say("ui_tutorial2");
    case walk:
        if (Tess::BCS->tc->stick(TessInput::STICK_WALK)->pressed()) step_ = hide;
        return;
    case hide:
        if (!avatar->isHide) return;
        step_ = hidden;
        setActive(0, false);
        setActive(1, true);
        CloseDoor();
        return say("ui_tutorial7");
    case comeOut:
        if (avatar->isHide) return;
        step_ = takeWeapon;
        OpenDoor();
        return say("ui_tutorial9");
    case takeWeapon:
        if (avatar->currentWeapon >= 0 && avatar->currentWeapon != knife) TakeWeapon();
        return;
    default: return;
    }
}

void TutorialController::Hide() {
    if (step_ == hidden) say("ui_tutorial6");    // doors call this function at any time
}

void TutorialController::UnlockedHideExit() {
    if (step_ != hidden) return;
    step_ = comeOut;
    SetLockedExit(false);
    say("ui_tutorial8");
}

void TutorialController::TakeWeapon() {
    if (step_ != takeWeapon) return;
    step_ = fight;
    ShowFire();
    if (doorOpen) doorOpen->OpenAndBlock();
    setActive(2, false);
    for (size_t i = 3; i < objActive.size(); ++i) setActive(i, true);
    say("ui_tutorial10");
}

void TutorialController::TeachGun() {
    say(showsZoom_ ? "ui_tutorialReload" : "ui_tutorialAim");
    ShowZoom();
}

void TutorialController::ReloadedGun() {
    if (text_ == "ui_tutorialReload") say("ui_tutorial10");
}

void TutorialController::SetZombie() {
    const Ref<PlayerScript> avatar = Tess::BCS->ps;
    if (!avatar || avatar->team != people) return;
    avatar->SetTeam(zombies, false);
    ShowFire();
}

void TutorialController::TeachEye() {
    if (step_ != fight) return;
    step_ = seek;
    say("ui_tutorialFind");
}

void TutorialController::markGoals(const PlayerScript& avatar) const {
    static const Name goal = "Goal";
    constexpr float overHead = 2.3f;    // metres
    std::vector<Vector3> places;
    for (const Ref<Object>& place : world().tagged(goal)) places.push_back(place->transform().position());
    const bool hasEye = avatar.controls.lookPlayers || TessApp::detectPlatform() == PlatformType::Mobile;
    const bool seesPawns = step_ == fight || (step_ == seek && hasEye);
    for (const Ref<TutorialPawn>& pawn : world().all<TutorialPawn>()) {
        if (seesPawns && !pawn->dead && pawn->Team != avatar.team)
            places.push_back(pawn->transform().position() + up * overHead);
    }
    tellBattle(&BattleListener::placesMarked, places);
}

// Buttons that the player has learned

void TutorialController::ShowJump() {
    mark(jumps);
    showsJump_ = true;
    step_ = std::max<int>(step_, hide);    // the player has moved on without looking around
}

void TutorialController::ShowTable() {
    showsTable_ = true;
    say("ui_tutorialTable");
}

void TutorialController::ShowFire() {
    mark(fires);
    showsFire_ = true;
}

void TutorialController::mark(int progress) {
    settings().set("tutorial", progress);
    settings().save();    // the tutorial comes once, even if this game is killed
    TessAnalytics::SendStat("tutorial", progress);
}

// Map

void TutorialController::lockDoors(bool locked) {
    for (const Ref<NewDoorScript>& door : doorScripts) {
        if (door) door->SetBlock(locked);
    }
}

void TutorialController::CloseDoor() {
    if (!doorScripts.empty() && doorScripts.front()) doorScripts.front()->CloseAndBlock();
}

void TutorialController::SetLockedExit(bool locked) {
    if (hideP) hideP->SetLockedExit(locked);
}

void TutorialController::setActive(size_t object, bool on) {
    if (object < objActive.size() && objActive[object]) objActive[object]->setActive(on);
}

void TutorialController::SpawnAmmo() {
    const Asset<HideConfigObject> config = Tess::BCS->getGameTypeConfig().as<HideConfigObject>();
    const std::vector<Ref<Object>> places = world().tagged("RespWeapons");
    for (size_t i = 0; config && i < std::min(places.size(), config->ammoToSpawn.size()); ++i)
        realtime().create(config->ammoToSpawn[i].ammoToSpawn->root().name(), places[i]->transform().position());
}

void TutorialController::SpawnWeapon() {
    const Asset<HideConfigObject> config = Tess::BCS->getGameTypeConfig().as<HideConfigObject>();
    std::vector<Ref<Object>> places = world().tagged("RespWeapons");
    for (size_t i = 0; config && i < config->weaponsToSpawn.size() && !places.empty(); ++i) {
        const auto place = places.begin() + randomInt(0, static_cast<int>(places.size()));
        const WeaponParamsObj& weapon = *config->weaponsToSpawn[i].weaponToSpawn;
        realtime().create("WeaponDrop", (*place)->transform().position(), noRotation,
                          WeaponWorld::laidOut(weapon.id, weapon.clipSize.front()));
        places.erase(place);
    }
}

// End

void TutorialController::onCompleted() {
    mark(completed);
    say("ui_tutorialEnd");
    startRoutine(_CompletedFadeInAndExit());
}

Routine TutorialController::_CompletedFadeInAndExit() {
    for (; darkness_ < 1; darkness_ = std::min(1.f, darkness_ + finalFadeMul * frameTime())) co_await nextFrame();
    co_await seconds(1);
    Tess::BCS->ExitToMainMenu();
}

}
