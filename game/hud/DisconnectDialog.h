#pragma once

#include "engine/ui/Label.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Covers the battle while the client reconnects.
class DisconnectDialog : public BattleListener {
    COMPONENT(DisconnectDialog, BattleListener)

public:
    Ref<Label> infoLabel;
    void OpenForReconnect();
    void connectionLost() override { OpenForReconnect(); }
    void onDisconnectButtonClick();    // hides the dialog; the client goes on trying

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine watch();
};

}
