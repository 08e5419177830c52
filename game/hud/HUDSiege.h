#pragma once

#include "game/hud/HUDStatus.h"

namespace tess {

// The state of a siege: humans, wave, killed players, monsters, and the seconds until the next wave.
class HUDSiege : public HUDStatus {
    COMPONENT(HUDSiege, HUDStatus)

public:
    Ref<Object> pause;
    Ref<HUDTimer> timer;    // seconds until the next wave
    void battleBegan() override { object().setActive(false); }
    void avatarEntered() override;

protected:
    void update() override;
};

}
