#pragma once

#include "engine/ui/Panel.h"

namespace tess {

// The ground of a dialog, or of the one thing on a page. It has one of two widths, and as only one window is seen at a time,
// it makes room for a dialog that opens over it.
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
