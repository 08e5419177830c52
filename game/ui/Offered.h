#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Hides a button whose goal the platform doesn't offer.
class Offered : public Component {
    COMPONENT(Offered, Component)

public:
    bool coins = false, packs = false, videos = false;

protected:
    void created() override;
};

}
