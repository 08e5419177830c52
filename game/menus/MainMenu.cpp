#include "game/menus/MainMenu.h"

#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "engine/ui/events.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/menus/HomeMenu.h"
#include "game/menus/menuFigures.h"
#include "game/platform/AdvertService.h"
#include "game/platform/PlatformMobile.h"
#include "game/player/TessInput.h"
#include "game/progress/MissionBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

namespace tess {

void MainMenu::describe(Describe<MainMenu>& menu) {
    menu.field("roomCharacter", &MainMenu::roomCharacter)
        .field("deltaVideoTime", &MainMenu::deltaVideoTime)
        .property("roomCamera", &MainMenu::roomCamera, &MainMenu::setRoomCamera)
        .method("onAppGroup", &MainMenu::onAppGroup);
}

void MainMenu::onAppGroup() { Tess::SN->openURL("ui_public_url"); }

Ref<Object> MainMenu::dialog(std::string_view name) {
    Ref<Object> found = Tes2UI::FindObject(name);
    return found ? found : FindObject(name);
}

void MainMenu::start() {
    lastInput_ = realTime();
    if (Tess::MM) Tess::MM->ChangeMusic(0);
    if (roomCharacter.empty()) roomCharacter = List<Ref<Object>>(world().tagged("Stand"));
    HiddeModels(static_cast<int>(roomCharacter.size()));    // hides all figures until they are dressed
    Tess::SS->bundles.require("Assets5", [menu = Ref(*this)] {
        if (menu) menu->onPlayerModelsLoaded();
    });
    if (Ref<SystemMessages> messages = Find<SystemMessages>("SM")) messages->showInMenu();
    head = object().getBelow<HeadPanel>(true);
    const bool isLeaving = !realtime().queueRunning;    // a battle was requested before this frame, and its level is loading
    if (Tess::OH && !isLeaving) Tess::OH->EndLoading();
    if (Tess::GPS) greet();
}

namespace {

// True when the chosen character has enough experience for the next level, and the player has enough coins.
bool canRaiseCharacter() {
    const GameParamsScript& profile = *Tess::GPS;
    const int character = profile.playerCharacter;
    const auto next = character < 0 ? profile.xpFromLvl.size() : static_cast<size_t>(profile.characterLvl[character] + 1);
    return next < profile.xpFromLvl.size() && profile.GetCurentExp(character) >= profile.xpFromLvl[next] &&
           profile.playerMoney >= profile.PriceUpgradeCharacter[next - 1];
}

}

void MainMenu::greet() {
    GameParamsScript& profile = *Tess::GPS;
    MissionBox::invalidate();
    Tess::IS->resetInventory();
    if (const int day = std::exchange(profile.bonusDay, 0)) {
        TessAnalytics::SendStat("Bonus days", {{"day ", day - 1}});
        if (Ref<Object> bonus = dialog("dialog_daily")) {
            bonus->setActive(true);
            bonus->send("Show", day - 1);
        }
    }
    if (profile.playerName.empty()) Tes2UI::FindAndOpenDialog("dialog_name");
    if (profile.playerCharacter == -1) Tes2UI::FindAndOpenDialog("dialog_select_characters");
    settings().save();    // they hold a guest's identity
    if (Tess::OH) Tess::OH->FillFriendsRating();
    constexpr int giftCharacter = 1, giftStep = 10;    // the glory track gives this character at this step
    if (profile.nextGloryOpen > giftStep && !profile.playerCharacters[giftCharacter]) profile.GiveCharacter(giftCharacter);
    if (settings().getInt("oldDay") != profile.dayNum) profile.RestartNewDay();
    if (head && settings().getInt(HeadPanel::shopOpenedOn) != profile.dayNum) head->showNews(HeadPanel::shopNews);
    profile.SetAllExp();
    if (head && canRaiseCharacter()) head->showNews(HeadPanel::characterNews);
}

void MainMenu::ShowRate() {
    constexpr int unanswered = -2, pause = 16 * 3600;
    if (!Tess::OH || !Tess::OH->lastTempMap) return;
    const TempMap& last = *Tess::OH->lastTempMap;
    const bool isGood = std::exchange(showRate, false);
    if ((last.mapName == "Tutorial" && !isGood) || last.Id == noMapYet) return;

    const int now = ServerScript::UnixTime();
    const Ref<PlatformMobile> host = Tess::SN.as<PlatformMobile>();
    const bool isPage = Tess::SN && Tess::SN->platform() == platformType::web;
    const bool hasPage = !isPage && (!host || !host->playStoreUrlAndroid.empty());    // where players write opinions
    Ref<Object> question = hasPage ? dialog("dialog_rateapp") : nullptr;
    if (question && settings().getInt("rateapp", unanswered) == unanswered && settings().getInt("rateappt") + pause < now) {
        settings().set("rateappt", now);
        question->setActive(true);
    } else if (randomInt(0, 2) == 1 && !Tess::GPS->isVIP() && Tess::GPS->playerVoices < 1) {
        AdvertService::PlaySkip(deltaVideoTime);
    }
}

// Room behind the menu

void MainMenu::setRoomCamera(const Ref<Camera>& camera) {
    if (_roomCamera) _roomCamera->object().setActive(false);
    if (camera) camera->object().setActive(true);
    _roomCamera = camera;
}

Ref<Camera> MainMenu::shownCamera() const { return _roomCamera ? _roomCamera : Camera::main(); }

void MainMenu::onPlayerModelsLoaded() {
    dressCharacter.clear();
    for (const Ref<Object>& stand : roomCharacter) {
        Object& model = copy(Tess::ASS5->figure);
        model.setParent(stand.get(), Reparent::resetPose);
        if (Ref<BlobShadow> shadow = model.get<BlobShadow>()) shadow->ground = 0;    // the shadow lies on the stand
        model.add<MenuPlayerFolow>();
        dressCharacter.push_back(model.get<DressScript>());
    }
    dressRoom();
    shownWeapon_ = {-1, -1};
}

void MainMenu::armFigures() {
    const List<FastInventar> carried = Tess::IS->weaponsForBattle(*Tess::GPS, Tess::GPS->shownCharacter());
    const int weapon = carried[static_cast<size_t>(Tess::IS->placeOfBestGun(carried))].Num;
    const std::pair chosen(weapon, Tess::IS->chosenPaint(weapon));
    if (dressCharacter.empty() || chosen == shownWeapon_) return;
    const Asset<Material> paint = chosen.second >= 0 ? Tess::RM().weaponSkins[chosen.second] : nullptr;
    if (chosen.second >= 0 && !paint) return;    // the paint is still loading
    shownWeapon_ = chosen;
    Asset<Template> gun = Tess::RM().charWeaponsGO[weapon];
    Ref<MeshRenderer> body = gun ? gun->root().getBelow<MeshRenderer>(true) : nullptr;
    for (const Ref<DressScript>& figure : dressCharacter) {
        Ref<Animator> animator = figure->get<Animator>();
        if (animator) animator->setInt("Weapon", Tess::IS->weaponParams[weapon]->weaponType);
        Ref<Object> hand = animator ? animator->bone(Bone::rightHand) : nullptr;
        if (!hand) continue;
        Ref<Object> place = hand->find("Gun");
        if (!place) {
            place = hand->addChild("Gun");
            place->setLayer(hand->layer());
            place->add<MeshRenderer>();
        }
        const Ref<MeshRenderer> shown = place->get<MeshRenderer>();
        shown->mesh = body ? body->mesh : nullptr;
        if (body) shown->setMaterial(paint ? paint : body->sharedMaterial());
    }
}

void MainMenu::dressRoom() {
    const int character = Tess::GPS->playerCharacter;
    if (!dressCharacter.empty() && !dressCharacter[0]) return;                        // the scene is ending
    if (character < 0) return HiddeModels(static_cast<int>(roomCharacter.size()));    // the player has no character yet
    const int look = Tess::GPS->appearance[character];
    DressToCharacters(1, character, look);
    if (roomCharacter.empty()) return;
    const float betweenStands = 90;
    roomCharacter[0]->parent()->transform().setLocalAngles({0, betweenStands * static_cast<float>(look), 0});
    if (HomeMenu::homeMenu) HomeMenu::homeMenu->showCharacter();
}

void MainMenu::DressToCharacters(int team, int character, int look) {
    if (character < 0) character = Tess::GPS->shownCharacter();
    if (character >= std::ssize(Tess::IS->characters)) return;
    appearance = Tess::IS->characters[character]->appearanceObj;
    const int shown = std::min(static_cast<int>(appearance.size()), static_cast<int>(dressCharacter.size()));
    for (int i = 0; i < shown; ++i) dressCharacter[i]->ApplyDress(character, i, team);
    for (int i = shown; i < std::ssize(dressCharacter); ++i) dressCharacter[i]->ApplyDress(-1, 0, 1);
    HiddeModels(look);
}

void MainMenu::HiddeModels(int look) {
    for (int i = 0; i < std::ssize(roomCharacter); ++i) roomCharacter[i]->setActive(look < 0 || look == i);
}

// Called in each frame, since the result of a battle may arrive after the menu has opened.
void MainMenu::celebrateLevel() {
    constexpr float seconds = 6;
    const int level = Tess::GPS->playerLevel;
    const auto [player, before] = std::exchange(shownLevel_, {Tess::GPS->playerId, level});
    const bool rises = player == Tess::GPS->playerId && level > before;
    if (rises) fireworks_ = world().find("LevelUp");
    if (!fireworks_) return;
    if (rises) {
        celebrationEnd_ = gameTime() + seconds;
        SystemMessages::tellInMenu(formatText(Localize::T("Level {0}!"), level + 1));
        Tess::SN->PostLevelUpOnWall(level);
    }
    fireworks_->setActive(gameTime() < celebrationEnd_);
}

// While the player was away, another client of the same account may have bought something.
void MainMenu::catchUp() {
    constexpr float away = 60;    // seconds
    if (input::events().empty()) return;
    if (realTime() - std::exchange(lastInput_, realTime()) > away) refreshProfile();
}

// True while the player would lose something if the scene began anew.
static bool isBusy() {
    const bool isLeaving = !realtime().queueRunning || realtime().room() || (Tess::OH && Tess::OH->isLoading());
    return isLeaving || ModalPanel::currentDialog() || ui::isTyping();
}

void MainMenu::update() {
    if (Tess::IS && Tess::GPS) {
        if (Tess::IS->resetInventory()) Tess::SendSceneMessage("ItemsCubesUpdate");    // a rent has ended
        armFigures();
        celebrateLevel();
        catchUp();
        if (Tess::GPS->bonusDay && !isBusy()) world().load("MainMenu");    // the greeting shows the gift of the new day
    }
    // On a page, the key first ends the player's typing.
    const bool leavesInput = std::exchange(isTyping_, ui::isTyping()) && !ModalPanel::currentDialog();
    if (TessInput::GetKeyDown(Key::Escape) && !leavesInput && !goBack()) Tes2UI::FindAndOpenDialog("dialog_exit");
}

}
