#include "game/ui/OnlineMenu.h"

#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "game/core/Localize.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void OnlineMenu::describe(Describe<OnlineMenu>& menu) {
    menu.field("onlineLabel", &OnlineMenu::onlineLabel)
        .field("regionLabel", &OnlineMenu::regionLabel)
        .field("rooms", &OnlineMenu::rooms)
        .field("createButton", &OnlineMenu::createButton)
        .method("SelectMode", &OnlineMenu::SelectMode)
        .method("onCreateServer", &OnlineMenu::onCreateServer)
        .method("onSelectRegion", &OnlineMenu::onSelectRegion);
}

void OnlineMenu::start() { realtime().listeners.add(*this); }
void OnlineMenu::destroyed() { realtime().listeners.remove(*this); }

void OnlineMenu::enabled() {
    isValid_ = false;
    createButton->setEnabled(Tess::GPS && Tess::GPS->isVIP());
    OnlineManager::instance()->Connect();
}

// Offline rooms begin with a disconnection that is on purpose.
void OnlineMenu::disconnected() {
    if (isLive() && !realtime().offlineMode()) OnlineManager::instance()->Connect();
}

void OnlineMenu::update() {
    if (!realtime().connected()) return;
    onlineLabel->setText(formatText(Localize::onl_players_online, realtime().playersOnline()));
    regionLabel->setText(formatText(Localize::ui_chooseserverbutton, OnlineManager::PreferredRegion()));
    const auto* list = realtime().roomList();
    if (isValid_ || !list) return;
    rooms->setText(formatText(Localize::ui_gametypeservers, static_cast<int>(list->size())));
    isValid_ = true;
}

void OnlineMenu::SelectMode(GameType mode) {
    gameMode = mode;
    bool isNew = Tess::GPS->glory < Tess::OH->pointGlory;
    OnlineManager::instance()->QuickPlayType(static_cast<int>(mode), isNew ? Tess::OH->indexStartRoom : -1, false);
}

void OnlineMenu::onCreateServer() { Tes2UI::FindAndOpenDialog("dialog_new_server"); }
void OnlineMenu::onSelectRegion() { Tes2UI::FindAndOpenDialog("dialog_choose_server"); }

}
