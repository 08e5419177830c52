/*
 * Shows a notice while the battle reconnects. Opening the dialog starts watch(), which turns the
 * battle's screen off and waits for the connection; hiding it, by the button or at the end of the
 * wait, turns the screen on again.
 */
#include "game/hud/DisconnectDialog.h"

#include "engine/base/Log.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/UIHUD.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void DisconnectDialog::describe(Describe<DisconnectDialog>& dialog) {
    dialog.field("infoLabel", &DisconnectDialog::infoLabel)
        .method("onDisconnectButtonClick", &DisconnectDialog::onDisconnectButtonClick);
}

void DisconnectDialog::OpenForReconnect() {
    infoLabel->setText(Localize::T("ui_disconnect"));
    object().setActive(true);
}

void DisconnectDialog::onDisconnectButtonClick() { object().setActive(false); }

void DisconnectDialog::enabled() { startRoutine(watch()); }

void DisconnectDialog::disabled() {
    // The battle may have ended in the meantime, and then there is no screen to give back.
    if (Tess::BCS) tellBattle(&BattleListener::screenShown, true);
}

Routine DisconnectDialog::watch() {
    co_await nextFrame();    // until then the avatar still exists, and the battle keeps its screen on
    if (Tess::BCS) tellBattle(&BattleListener::screenShown, false);
    logInfo("is Reconnecting");
    while (Tess::BCS && Tess::BCS->isReconnecting) co_await nextFrame();
    // Reached when the connection is back or the battle is gone. Hiding the dialog leads to
    // disabled(), which restores the screen.
    onDisconnectButtonClick();
}

}
