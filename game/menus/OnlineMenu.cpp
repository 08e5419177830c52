#include "game/menus/OnlineMenu.h"

#include "engine/base/format.h"
#include "engine/graphics/Texture.h"
#include "engine/net/Realtime.h"
#include "engine/ui/Look.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/net/OnlineManager.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

bool earnsCoins(GameType type) { return type == GameType::hide; }    // only these rounds are reported to the server

// The other types need players on both sides.
bool canBePlayedAlone(GameType type) { return traitsOf(type).hasZombies || traitsOf(type).hasMonsters; }

}

void OnlineModePlay::describe(Describe<OnlineModePlay>& button) {
    button.field("mode", &OnlineModePlay::mode)
        .field("mapIndex", &OnlineModePlay::mapIndex)
        .field("icon", &OnlineModePlay::icon)
        .field("startButton", &OnlineModePlay::startButton)
        .field("servers", &OnlineModePlay::servers)
        .field("players", &OnlineModePlay::players)
        .field("pay", &OnlineModePlay::pay)
        .field("coin", &OnlineModePlay::coin);
}

void OnlineModePlay::start() {
    pay->setText(Localize::T(earnsCoins(mode) ? "earns coins" : "goals, no coins"));
    pay->setColor(Look::current().colorOf(earnsCoins(mode) ? "gold" : "dim"));
    coin->setActive(earnsCoins(mode));
}

void OnlineMenu::describe(Describe<OnlineMenu>& menu) {
    menu.field("Gamemodes", &OnlineMenu::Gamemodes)
        .field("icoMode", &OnlineMenu::icoMode)
        .field("onlineLabel", &OnlineMenu::onlineLabel)
        .field("regionLabel", &OnlineMenu::regionLabel)
        .field("createButton", &OnlineMenu::createButton)
        .field("playLabel", &OnlineMenu::playLabel)
        .field("needLevelMode", &OnlineMenu::needLevelMode)
        .field("toggle", &OnlineMenu::toggle)
        .field("ModeBG", &OnlineMenu::ModeBG)
        .field("txturs", &OnlineMenu::txturs)
        .method("onMode", &OnlineMenu::onMode)
        .method("onGameTypeClick", &OnlineMenu::onGameTypeClick)
        .method("onMatchMake", &OnlineMenu::onMatchMake)
        .method("onFriedsGame", &OnlineMenu::onFriedsGame)
        .method("onCreateServer", &OnlineMenu::onCreateServer)
        .method("onSelectRegion", &OnlineMenu::onSelectRegion)
        .method("Change", &OnlineMenu::Change)
        .method("RoomListRefresh", &OnlineMenu::RoomListRefresh);
}

void OnlineMenu::start() {
    realtime().listeners.add(*this);
    showRegion();
    std::erase_if(Gamemodes, [](const Ref<OnlineModePlay>& button) {
        const bool canBePlayed = traitsOf(button->mode).isOffered && !Tess::OH->mapTable.supporting(button->mode).empty();
        button->object().setActive(canBePlayed);
        return !canBePlayed;
    });
    if (Gamemodes.empty()) return;
    Gamemodes[0]->startButton->setValue(true);
    onMode();
}

void OnlineMenu::destroyed() { realtime().listeners.remove(*this); }

void OnlineMenu::enabled() {
    isValid_ = false;
    for (const Ref<OnlineModePlay>& button : Gamemodes)
        button->startButton->setEnabled(CanPlayMode(static_cast<int>(button->mode)));
    OnlineManager::instance()->Connect();
}

// An offline room begins with an intended disconnection. Connect() would end the search that PLAY has begun.
void OnlineMenu::disconnected() {
    const Ref<OnlineManager> manager = OnlineManager::instance();
    if (isLive() && !realtime().offlineMode() && !manager->isEntering()) manager->Connect();
}

void OnlineMenu::Invalidate() {
    createButton->setEnabled(Tess::GPS->isVIP());
    if (!realtime().connected()) return;
    onlineLabel->setText(formatText(Localize::onl_players_online, realtime().playersOnline()));
    showRegion();
    if (isValid_ || !realtime().roomList() || Gamemodes.empty()) return;
    const List<RoomsInfo>& rooms = selectRooms();
    Gamemodes[0]->servers->setText(formatText(Localize::ui_gametypeservers, static_cast<int>(rooms.size())));
    for (const Ref<OnlineModePlay>& button : Gamemodes) {
        int players = 0;
        for (const RoomsInfo& room : rooms) players += room.type() == button->mode ? room.players : 0;
        const char* empty = canBePlayedAlone(button->mode) ? "Can be played alone" : "Nobody yet";
        button->players->setText(players > 0 ? formatText(Localize::ui_gametypeplayers, players) : Localize::T(empty));
        button->players->object().parent()->setActive(true);
    }
    isValid_ = true;
}

void OnlineMenu::showRegion() {
    regionLabel->setText(formatText(Localize::ui_chooseserverbutton, OnlineManager::PreferredRegion()));
}

const List<RoomsInfo>& OnlineMenu::selectRooms() { return OnlineManager::instance()->rooms; }

bool OnlineMenu::CanPlayMode(int gameType) const {
    if (gameType < 0 || gameType >= std::ssize(needLevelMode)) return true;
    return Tess::GPS->playerLevel >= needLevelMode[gameType];
}

void OnlineMenu::onMode() {
    for (const Ref<OnlineModePlay>& button : Gamemodes) {
        if (!button->startButton->value()) continue;
        gameMode = button->mode;
        icoMode->setSprite(button->icon);
    }
}

void OnlineMenu::onGameTypeClick() {
    isValid_ = false;
    if (toggle && !toggle->value()) return onFriedsGame();
    const bool isNew = Tess::GPS->glory < Tess::OH->pointGlory;
    OnlineManager::instance()->QuickPlayType(static_cast<int>(gameMode),
                                             isNew ? Tess::OH->indexStartRoom : OnlineManager::any, false);
}

void OnlineMenu::onMatchMake() {
    OnlineManager::instance()->QuickPlayType(static_cast<int>(GameType::hide), OnlineManager::any, false);
}

void OnlineMenu::Change() {
    playLabel->setText(Localize::T(toggle->value() ? "PLAY" : "TO FRIENDS"));
    if (txturs.size() == 2) ModeBG->setTexture(txturs[toggle->value() ? 0 : 1]);
}

void OnlineMenu::onFriedsGame() { Tes2Menu::instance()->OpenTab("lobby_menu"); }
void OnlineMenu::onCreateServer() { Tes2UI::FindAndOpenDialog("dialog_new_server"); }
void OnlineMenu::onSelectRegion() { Tes2UI::FindAndOpenDialog("dialog_choose_server"); }

}
