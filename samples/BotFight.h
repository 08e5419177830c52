#pragma once

#include "engine/scene/Component.h"
#include "game/core/GameType.h"

#include <vector>

namespace tess {
class PlayerScript;
}

namespace tess::samples {

// A battle of bots alone on the map that a MapVisit beside it brings: it makes them and brings the dead back. One flies
// around, or looks over the shoulder of one of them; N goes on to the next.
class BotFight : public Component {
    COMPONENT(BotFight, Component)

public:
    GameType gameType = GameType::shooter;
    int bots = 10;
    int followed = -1;    // one of them, by number
    float cameraDistance = 3.5f;

    std::vector<Ref<PlayerScript>> fighters() const;

protected:
    void created() override;
    void start() override;
    void update() override;
    void lateUpdate() override;

private:
    float nextBirth_ = 0;
};

}
