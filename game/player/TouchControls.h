#pragma once

#include "engine/ui/Widget.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Shows the touch controls after a touch until the mouse looks around, and draws the walking stick at its place.
class TouchControls : public BattleListener {
    COMPONENT(TouchControls, BattleListener)

public:
    Ref<Object> controls;
    Ref<Widget> lstick, knob;

    void roundEnded(int, int) override { isRoundOver_ = true; }
    void nextRound() override { isRoundOver_ = false; }

protected:
    void start() override;
    void update() override;

private:
    static void place(const Ref<Widget>& widget, Vector2 middle, float size);
    bool isRoundOver_ = false;    // true while the results of the round are shown
};

}
