#include "game/core/TUI.h"

#include "engine/graphics/Screen.h"
#include "engine/gui/Gui.h"

#include <algorithm>

namespace tess {

namespace {

Vector2 reference() { return TUI::referenceSize({screen().width(), screen().height()}); }

}

Vector2 TUI::referenceSize(Vector2 screen) {
    float height = std::max(rounded(1000 * screen.y / screen.x), 600.f);
    return {rounded(height / screen.y * screen.x), height};
}

int TUI::width() { return static_cast<int>(reference().x); }
int TUI::height() { return static_cast<int>(reference().y); }

void TUI::DownScale() {
    float scale = static_cast<float>(screen().width()) / reference().x;
    gui::setScale(scale, scale);
}

}
