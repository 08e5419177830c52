#pragma once

#include "engine/scene/Component.h"

namespace tess::samples {

// Gives the player every weapon there is, the first three in his quick slots. N and M take the next ones, B sends off a
// projectile that has no weapon yet.
class Arsenal : public Component {
    COMPONENT(Arsenal, Component)

public:
    void Take(int weapon);    // into the hands
    void Shoot(const std::string& projectile);

protected:
    void sceneLoaded() override;
    void update() override;

private:
    int shown_ = 0;
    size_t shot_ = 0;
};

}
