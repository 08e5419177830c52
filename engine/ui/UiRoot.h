#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/StandIn.h"
#include "engine/ui/Widget.h"
#include "engine/ui/screen.h"

namespace tess {

// The top of an interface. Its widget is as large as the screen, in units, and the screen is 2 units of the world high, so
// that it fits the UI camera whatever the screen is like.
class UiRoot : public Component {
    COMPONENT(UiRoot, Component)

public:
    static UiRoot& standIn() { return standInOf<UiRoot>(); }
    static Ref<UiRoot> current();    // the newest live one

    Vector2 manualSize = leastScreen;    // the smallest screen, in units
    Vector2 size() const { return unitsOf(pixels_, manualSize); }

    // Components that follow the size of the screen add themselves when created and leave when destroyed.
    static Delegates& resized();
    static void followScreen();    // at the start of a frame's drawing

protected:
    void created() override;
    void enabled() override;
    void disabled() override;

private:
    void fit(Vector2 pixels);
    Vector2 pixels_{0};
};

}
