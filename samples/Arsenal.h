#pragma once

#include "engine/scene/Component.h"

namespace tess::samples {

// Gives the player every weapon there is, the first ones in his quick slots. N and M take the next ones.
class Arsenal : public Component {
    COMPONENT(Arsenal, Component)

public:
    void Take(int weapon);    // into the hands
    void Use(int item);

protected:
    void sceneLoaded() override;
    void update() override;

private:
    int shown_ = 0;
};

}
