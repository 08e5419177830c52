#include "game/menus/NewServerDialog.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/menus/OnlineMenu.h"
#include "game/net/OnlineManager.h"

namespace tess {

void NewServerDialog::describe(Describe<NewServerDialog>& dialog) {
    dialog.field("gametype", &NewServerDialog::gametype)
        .field("map", &NewServerDialog::map)
        .field("password", &NewServerDialog::password)
        .field("privateToggle", &NewServerDialog::privateToggle)
        .field("spectatorToggle", &NewServerDialog::spectatorToggle)
        .field("access", &NewServerDialog::access)
        .method("onGameType", &NewServerDialog::onGameType)
        .method("onToggle", &NewServerDialog::onToggle)
        .method("onToggleBreak", &NewServerDialog::onToggleBreak)
        .method("onCreateClick", &NewServerDialog::onCreateClick);
}

void NewServerDialog::start() {
    itemsIndex_.clear();
    List<std::string> texts;
    for (const GameTypeTraits& row : gameTypes()) {
        if (!row.isOffered) continue;
        itemsIndex_.push_back(row.type);
        texts.push_back(Localize::gameTypeStr[static_cast<int>(row.type)]);
    }
    if (gametype)
        gametype->setItems(texts);
    else
        onGameType();
    onToggle();
}

void NewServerDialog::enabled() {
    password->setValue("");
    onGameType();
}

void NewServerDialog::update() {
    access->setText(Localize::T(getPWD().empty() ? "Everybody can join" : "Only with the password"));
}

GameType NewServerDialog::getGameType() const { return gametype ? itemsIndex_[gametype->chosen()] : OnlineMenu::gameMode; }
MapId NewServerDialog::getMapId() const { return map && !mapsIndex_.empty() ? mapsIndex_[map->chosen()] : 0; }

std::string NewServerDialog::getPWD() const { return std::string(StringExtensions::Trimmed(password->value())); }

void NewServerDialog::onGameType() {
    if (itemsIndex_.empty()) return;
    mapsIndex_.clear();
    List<std::string> texts;
    for (const BuiltInMap* known : Tess::OH->mapTable.supporting(getGameType())) {
        mapsIndex_.push_back(known->Id);
        texts.push_back(Localize::buildinMapName[static_cast<int>(known->Id)]);
    }
    if (map) map->setItems(texts);
}

void NewServerDialog::onToggle() {
    password->object().parent()->setActive(privateToggle->value());
    if (privateToggle->value()) password->setFocus(true);
}
void NewServerDialog::onToggleBreak() { logInfo("OK"); }

void NewServerDialog::onCreateClick() {
    object().setActive(false);
    if (auto choice = std::exchange(cb, {})) return choice();
    if (mapsIndex_.empty()) return;
    RoomsInfo wanted;
    wanted.gameType = static_cast<uint16_t>(getGameType());
    wanted.roomMapNumber = getMapId();
    wanted.roomPassword = getPWD();
    OnlineManager::instance()->createRoom(wanted, false);
}

void SelectServerDialog::describe(Describe<SelectServerDialog>& dialog) {
    dialog.field("gametype", &SelectServerDialog::gametype).method("onSelectBtn", &SelectServerDialog::onSelectBtn);
}

void SelectServerDialog::start() {
    List<std::string> codes;
    for (const char* code : Regions::codes()) {
        if (realtime().regions.isEnabled(code)) codes.push_back(code);
    }
    gametype->setItems(codes);
}

void SelectServerDialog::onSelectBtn() {
    OnlineManager::instance()->ChooseRegion(gametype->value());
    object().setActive(false);
}

void FindDialog::describe(Describe<FindDialog>& dialog) {
    dialog.field("title", &FindDialog::title).field("input", &FindDialog::input).method("OnClick", &FindDialog::OnClick);
}

void FindDialog::enabled() {
    input->setValue("");
    input->setFocus(true);
}

void FindDialog::Open(const std::string& text, std::function<void()> callback, Validation validation) {
    title->setText(text);
    input->validation = validation;
    onFind = std::move(callback);
    object().setActive(true);
}

void FindDialog::OnClick() {
    instance = *this;
    if (auto callback = onFind) callback();    // the callback may set a new one
    object().setActive(false);
}

}
