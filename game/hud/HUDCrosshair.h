#pragma once

#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

// The crosshair. The distance of its four arms shows how far shots can scatter, and a red mark shows a hit.
class HUDCrosshair : public BattleListener {
    COMPONENT(HUDCrosshair, BattleListener)

public:
    Ref<tess::Sprite> l, r, t, b;
    Ref<Object> red;
    float spread = 8;    // distance of the arms from the middle, in units
    void reset(float spread);
    void DamageShow();
    void hasHit() override { DamageShow(); }

protected:
    void start() override;
    void update() override;

private:
    void place();
    float _spread = 8, _redTime = 0;
};

}
