#pragma once

#include "engine/scene/Component.h"

namespace tess {

class PlayerScript;

// Marks the place where a player has died. A living player revives him by coming there.
class SurvivalRespawnScript : public Component {
    COMPONENT(SurvivalRespawnScript, Component)

public:
    static void mark(PlayerScript& dead);    // called once for each death

protected:
    void update() override;

private:
    void save(PlayerScript& rescuer);
    Ref<PlayerScript> fallen_;
    bool isSaved_ = false;
};

}
