#pragma once

#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Four arms that stand as far apart as shots can scatter, and a red mark when one has hit.
class HUDCrosshair : public BattleListener {
    COMPONENT(HUDCrosshair, BattleListener)

public:
    Ref<tess::Sprite> l, r, t, b;
    Ref<Object> red;
    float spread = 8;    // units that the arms are to be from the middle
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
