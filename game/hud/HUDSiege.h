#pragma once

#include "game/hud/HUDStatus.h"

namespace tess {

// A siege: people, wave, fallen and monsters, and the seconds until the next wave.
class HUDSiege : public HUDStatus {
    COMPONENT(HUDSiege, HUDStatus)

public:
    Ref<Object> pause;
    Ref<HUDTimer> timer;    // in it
    void battleBegan() override { object().setActive(false); }
    void avatarEntered() override;

protected:
    void update() override;
};

}
