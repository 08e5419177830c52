#pragma once

#include "engine/ui/Widget.h"
#include "game/rules/BattleListener.h"

namespace tess {

// What fingers play with: it is there as soon as one has touched the screen, and shows the walking stick where that is.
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
    bool isRoundOver_ = false;    // and its results are shown
};

}
