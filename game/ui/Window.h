#pragma once

#include "engine/ui/Panel.h"

namespace tess {

// The background of a dialog, or of a page with a single window. A window has one of two widths. Only one window is visible
// at a time, so it hides while a dialog is open above it.
class Window : public Component {
    COMPONENT(Window, Component)

public:
    static constexpr float width = 440, wideWidth = 700;    // in units
    bool wide = false;

protected:
    void created() override;
    void lateUpdate() override;

private:
    bool madeRoom_ = false;
};

}
