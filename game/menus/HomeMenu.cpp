#include "game/menus/HomeMenu.h"

#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/TextLayout.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/ui/EventListener.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/menus/MainMenu.h"
#include "game/menus/NameDialog.h"
#include "game/net/OnlineManager.h"
#include "game/net/playerProperties.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"

namespace tess {

void HomeMenu::describe(Describe<HomeMenu>& home) {
    home.field("nickname", &HomeMenu::nickname)
        .field("nickName", &HomeMenu::nickName)
        .field("rank", &HomeMenu::rank)
        .field("version", &HomeMenu::version)
        .field("curentGlory", &HomeMenu::curentGlory)
        .field("nextGlory", &HomeMenu::nextGlory)
        .field("filedTexture", &HomeMenu::filedTexture)
        .field("reward", &HomeMenu::reward)
        .field("withBots", &HomeMenu::withBots)
        .field("aboutHunt", &HomeMenu::aboutHunt)
        .field("DragObj", &HomeMenu::DragObj)
        .field("roomCharacter", &HomeMenu::roomCharacter)
        .field("cameraRender", &HomeMenu::cameraRender)
        .field("FromRender", &HomeMenu::FromRender)
        .field("offers", &HomeMenu::offers)
        .field("offerTemplate", &HomeMenu::offerTemplate)
        .field("packTemplate", &HomeMenu::packTemplate)
        .field("viral", &HomeMenu::viral)
        .field("viral_dialog", &HomeMenu::viral_dialog)
        .field("ADBtn", &HomeMenu::ADBtn)
        .field("cases", &HomeMenu::cases)
        .field("starterPacks", &HomeMenu::starterPacks)
        .field("unsaved", &HomeMenu::unsaved)
        .method("onQuickPlay", &HomeMenu::onQuickPlay)
        .method("onNicknameChange", &HomeMenu::onNicknameChange)
        .method("onNicknameSubmit", &HomeMenu::onNicknameSubmit)
        .method("UpdateName", &HomeMenu::UpdateName)
        .method("OpenChar", &HomeMenu::OpenChar)
        .method("onViral", &HomeMenu::onViral)
        .method("onVideoAd", &HomeMenu::onVideoAd)
        .method("ShowStarterPack", &HomeMenu::ShowStarterPack)
        .method("OnUpgradeParams", &HomeMenu::OnUpgradeParams)
        .method("OnCasesMenu", &HomeMenu::OnCasesMenu)
        .method("NotifyUpdate", &HomeMenu::NotifyUpdate)
        .method("UpdateChar", &HomeMenu::NotifyUpdate)
        .method("ItemsCubesUpdate", &HomeMenu::ItemsCubesUpdate)
        .method("CMD_map", &HomeMenu::CMD_map)
        .method("CMD_ofmap", &HomeMenu::CMD_ofmap);
}

void HomeMenu::start() {
    homeMenu = *this;
    if (!Tess::GPS) return;
    if (!DragObj) DragObj = owner();
    EventListener::of(*DragObj).onDrag = [self = Ref(*this)](Vector2 pixels) {
        self->newCharRotation_ -= pixels.x * degreesAPixel;
    };
    Tess::SS->require("Assets2");
    const GameParamsScript& profile = *Tess::GPS;
    version->setText("0.99.4 O" + realtimeVersion() + " R" + std::to_string(Tess::SS->bundles.assetRevision));
    nickname->setValue(profile.playerName);
    nickName->setText(profile.playerName);
    if (rank) rank->show(profile.playerLevel);
    if (!viral_dialog) viral_dialog = Tes2Menu::FindObject("dialog_viral");
    showCharacter();
    fillOffers();
    enterStert_ = true;
}

void HomeMenu::enabled() {
    newCharRotation_ = firstTurn;
    film();
    if (!Tess::GPS) return;
    ShowADButton();
    NotifyUpdate();
    ItemsCubesUpdate();
    FillSlider();
    Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    if (!enterStert_ && menu) menu->ShowRate();
}

// The key to a guest's account is only in the settings of this device. Room on the disk may come back while he plays.
void HomeMenu::warnOfLoss() {
    constexpr float pause = 10;    // seconds
    if (!unsaved || !Tess::SN || realTime() < savesAgain_) return;
    savesAgain_ = realTime() + pause;
    unsaved->setActive(Tess::SN->playerUID.starts_with("mob@") && !settings().save());
}

void HomeMenu::update() {
    turn();
    warnOfLoss();
    if (!showedPacks_) ShowValidPacks();
    if (viral) viral->setActive(viral_dialog && Tess::SN && !Tess::SN->isQuestDone() && gameTime() >= viralReturns_);
    if (autosaveNickname_ && input::pressed(Key::Escape)) nickname->setValue(Tess::GPS->playerName);
    if (autosaveNickname_ && !nickname->hasFocus()) onNicknameSubmit();
}

void HomeMenu::onQuickPlay() { OnlineManager::instance()->QuickPlay(); }

namespace {

// Starts the infection on the map whose number is the first argument of the command.
void play(const List<std::string>& words, bool offline) {
    const int number = words.size() > 1 ? TryConvert::ToInt(words[1], -1) : -1;
    const auto maps = Tess::OH->mapTable.supporting(GameType::hide);
    if (std::ranges::none_of(maps, [&](const BuiltInMap* map) { return map->Id == number; }))
        return logError("ER0RR:012 No map with this index");
    OnlineManager::instance()->QuickPlayType(static_cast<int>(GameType::hide), number, offline);
}

}

void HomeMenu::CMD_map(const List<std::string>& words) {
    // When the argument is the name of a scene, the matchmaker runs this command.
    if (words.size() > 1 && TryConvert::ToInt(words[1], -1) >= 0) play(words, false);
}
void HomeMenu::CMD_ofmap(const List<std::string>& words) { play(words, true); }

// Name

void HomeMenu::onNicknameChange() { autosaveNickname_ = nickname->value() != Tess::GPS->playerName; }

void HomeMenu::onNicknameSubmit() {
    const std::string typed = strip(nickname->value()), name(StringExtensions::Trimmed(typed));
    if (name.empty()) {
        nickname->setValue(Tess::GPS->playerName);
        return;
    }
    autosaveNickname_ = false;
    if (characterCount(name) < shortestName)
        Tes2UI::MessageBox(Localize::ui_nameError);
    else if (name != Tess::GPS->playerName)
        Tess::SS->SaveNewName(Tess::GPS->playerId, name);
}

void HomeMenu::UpdateName(const std::string& answer) {
    const bool isRefused = answer.substr(0, answer.find(';')) != "1";
    if (isRefused && !ModalPanel::currentDialog()) Tes2UI::MessageBox(Localize::nick_taken);    // or the dialog shows it
    if (!autosaveNickname_) nickname->setValue(Tess::GPS->playerName);    // true while the player types another name
    nickName->setText(Tess::GPS->playerName);
}

// Glory

float HomeMenu::gloryShare(int glory, int last, int next, bool trackIsDone) {
    if (trackIsDone) return 0;
    return glory < next ? clamp01(static_cast<float>(glory - last) / static_cast<float>(next - last)) : 1;
}

void HomeMenu::FillSlider() {
    const GameParamsScript& profile = *Tess::GPS;
    bool isDone = !profile.gloryGradation.empty() && profile.gloryGradation.back().maxGlory < profile.nextGloryOpen;
    float share = gloryShare(profile.glory, profile.lastGloryOpen, profile.nextGloryOpen, isDone);
    curentGlory->setText(std::to_string(profile.glory));
    nextGlory->setText(isDone || profile.glory >= profile.nextGloryOpen ? "" : "/ " + std::to_string(profile.nextGloryOpen));
    filedTexture->setFill(share);
    if (reward) reward->setActive(share >= 1);
    const bool isNew = profile.glory < profile.minimumGloryForOnline;
    withBots->object().setActive(isNew);
    if (isNew && aboutHunt) aboutHunt->setActive(false);
    withBots->setText(
        formatText(Localize::T("With bots until you have {0} glory. With friends: FRIENDS"), profile.minimumGloryForOnline));
}

// Figure

void HomeMenu::showCharacter() {
    const GameParamsScript& profile = *Tess::GPS;
    Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    const auto look = static_cast<size_t>(profile.appearance[profile.shownCharacter()]);
    if (menu && look < menu->roomCharacter.size()) roomCharacter = menu->roomCharacter[look];
}

// The figure's angle is relative to the room, not to the turntable.
void HomeMenu::turn() {
    if (!roomCharacter) return;
    const Object* turntable = roomCharacter->parent();
    const Object* room = turntable ? turntable->parent() : nullptr;
    const Quaternion front = room ? room->transform().rotation() : noRotation;
    Transform& figure = roomCharacter->transform();
    figure.setRotation(
        nlerp(figure.rotation(), front * rotationFromAngles({0, newCharRotation_, 0}), clamp01(5 * frameTime())));
}

void HomeMenu::film() {
    if (!cameraRender) return;
    const int width = roundedToInt(FromRender->width()), height = roundedToInt(FromRender->height());
    const Asset<RenderTexture>& film = cameraRender->target;
    if (!film || film->width() != width || film->height() != height)
        cameraRender->target = make<RenderTexture>(width, height);
    FromRender->setTexture(film);
}

void HomeMenu::OpenChar() {
    Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    if (dressScript.empty() && menu) dressScript = menu->dressCharacter;
    const int character = Tess::GPS->playerCharacter;
    if (dressScript.empty() || character < 0 || !Tess::ASS2) return;
    if (Ref<Object> page = menu->OpenTab("char_menu")) page->sendDown("onItemSelect", character);
}

}
