#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Keeps a control of the battle at a side of the screen.
class TessAnchor : public Component {
    COMPONENT(TessAnchor, Component)

public:
    enum class Side { BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center };
    Side side = Side::Center;
    bool runOnlyOnce = true;      // false: in each frame; a change of the screen always counts
    Vector2 relativeOffset{0};    // in widths and heights of the screen
    Vector2 pixelOffset{0};       // in units

    void ScreenSizeChanged() { setEnabled(true); }
    static Vector2 placeOf(Side side, Vector2 screen);    // from the middle of the screen

protected:
    void created() override;
    void update() override;
    void destroyed() override;
};

inline EnumNames enumNames(TessAnchor::Side) {
    return {{"BottomLeft", 0}, {"Left", 1},        {"TopLeft", 2}, {"Top", 3},   {"TopRight", 4},
            {"Right", 5},      {"BottomRight", 6}, {"Bottom", 7},  {"Center", 8}};
}

}
