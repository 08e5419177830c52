#include "game/hud/DisconnectDialog.h"

#include "engine/base/Log.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/UIHUD.h"
#include "game/rules/Battle.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void DisconnectDialog::describe(Describe<DisconnectDialog>& dialog) {
    dialog.field("infoLabel", &DisconnectDialog::infoLabel)
        .method("onDisconnectButtonClick", &DisconnectDialog::onDisconnectButtonClick);
}

void DisconnectDialog::ShowReconnect() {
    if (Ref<DisconnectDialog> dialog = Tes2UI::Find<DisconnectDialog>("dialog_disconnect")) dialog->OpenForReconnect();
}

void DisconnectDialog::OpenForReconnect() {
    infoLabel->setText(Localize::T("ui_disconnect"));
    object().setActive(true);
}

void DisconnectDialog::onDisconnectButtonClick() { object().setActive(false); }

void DisconnectDialog::enabled() { startRoutine(watch()); }

void DisconnectDialog::disabled() {
    if (Tess::BCS) Tess::BCS->hud->setVisible(true);
}

Routine DisconnectDialog::watch() {
    co_await nextFrame();    // the avatar, which keeps the battle screen on, has gone by then
    if (Tess::BCS) Tess::BCS->hud->setVisible(false);
    while (Tess::BCS && Tess::BCS->isReconnecting) {
        logInfo("is Reconnecting");
        co_await seconds(1);
    }
    onDisconnectButtonClick();
}

}
