#pragma once

#include "engine/ui/Label.h"

namespace tess {

// Covers the battle while its lost connection is taken up again.
class DisconnectDialog : public Component {
    COMPONENT(DisconnectDialog, Component)

public:
    Ref<Label> infoLabel;
    static void ShowReconnect();
    void OpenForReconnect();
    void onDisconnectButtonClick();    // the attempt goes on

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine watch();
};

}
