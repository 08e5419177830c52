#pragma once

#include "engine/ui/Sprite.h"

namespace tess {

// Four arms that stand as far apart as shots can scatter, and a red mark when one has hit.
class HUDCrosshair : public Component {
    COMPONENT(HUDCrosshair, Component)

public:
    static HUDCrosshair& standIn() { return standInOf<HUDCrosshair>(); }

    Ref<tess::Sprite> l, r, t, b;
    Ref<Object> red;
    float spread = 8;    // units that the arms are to be from the middle
    void reset(float spread);
    void DamageShow();

protected:
    void start() override;
    void update() override;

private:
    void place();
    float _spread = 8, _redTime = 0;
};

}
