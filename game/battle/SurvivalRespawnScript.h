#pragma once

#include "engine/scene/Component.h"

namespace tess {

class PlayerScript;

// Stands where a player has died. A living one who comes here brings him back.
class SurvivalRespawnScript : public Component {
    COMPONENT(SurvivalRespawnScript, Component)

public:
    static void mark(PlayerScript& dead);    // once for each death

protected:
    void update() override;

private:
    void save(PlayerScript& rescuer);
    Ref<PlayerScript> fallen_;
    bool isSaved_ = false;
};

}
