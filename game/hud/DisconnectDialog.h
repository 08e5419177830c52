#pragma once

#include "engine/ui/Label.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Covers the battle while its lost connection is taken up again.
class DisconnectDialog : public BattleListener {
    COMPONENT(DisconnectDialog, BattleListener)

public:
    Ref<Label> infoLabel;
    void OpenForReconnect();
    void connectionLost() override { OpenForReconnect(); }
    void onDisconnectButtonClick();    // the attempt goes on

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine watch();
};

}
