#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Hides a button if the platform doesn't offer its function.
class Offered : public Component {
    COMPONENT(Offered, Component)

public:
    bool coins = false, packs = false, videos = false;

protected:
    void created() override;
};

}
