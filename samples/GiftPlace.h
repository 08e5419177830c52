#pragma once

#include "engine/scene/Template.h"

namespace tess::samples {

// Copies its gift for the avatar that comes in, as the makers of such gifts do in a battle.
class GiftPlace : public Component {
    COMPONENT(GiftPlace, Component)

public:
    Asset<Template> gift;
    bool isWorn = false;    // the avatar joins the blue side and wears the gift

protected:
    void triggerEntered(Collider& other) override;
};

}
