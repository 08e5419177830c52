#pragma once

#include "engine/base/List.h"
#include "engine/ui/Widget.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Marks around the crosshair that show the direction of hits. A new mark replaces the oldest one.
class DamageSprite : public BattleListener {
    COMPONENT(DamageSprite, BattleListener)

public:
    struct Sprite {
        Ref<Object> Rotate;    // rotated about the middle of the screen
        Ref<Widget> sprite;
        float lastDamageTime = 0;
        Vector3 lastDamagePos{0};
        static void describe(Describe<Sprite>& mark);
    };
    List<Sprite> damages;
    float damageDelay = 2;    // seconds that a mark stays

    void ShowDamageSprite(float time, Vector3 position);
    void wasHit(Vector3 from) override { ShowDamageSprite(gameTime(), from); }
    static float angleOf(Vector3 seenFromPlayer);    // degrees from the right, counterclockwise

protected:
    void update() override;

private:
    void turn(const Sprite& mark) const;
    size_t index = 0;
};

}
