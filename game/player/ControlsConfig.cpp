#include "game/player/ControlsConfig.h"

#include "engine/base/ByteReader.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/digest.h"
#include "engine/base/format.h"
#include "engine/input/Input.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <iterator>

namespace tess {

namespace {

std::string keyOfScreen() {
    Vector2 size = input::screenSize();
    return formatText(ControlsConfig::CFGFORMAT, static_cast<int>(size.x), static_cast<int>(size.y));
}

}

void ControlsConfig::Write(const List<Ref<Object>>& dragControls, bool mirrored) {
    ByteWriter layout;
    for (const Ref<Object>& control : dragControls) {
        Vector3 place = control->transform().localPosition();
        layout.writeText(control->name());
        layout.write(static_cast<int16_t>(mirrored ? -place.x : place.x));
        layout.write(static_cast<int16_t>(place.y));
    }
    settings().set(keyOfScreen(), toBase64(layout.data()));
    settings().save();    // phones may end the game at any moment
}

void ControlsConfig::Read(const List<Ref<Object>>& dragControls, bool mirrored) {
    std::string stored = settings().getText(keyOfScreen());
    if (stored.empty()) return;
    try {
        const Bytes bytes = fromBase64(stored);
        ByteReader layout(bytes);
        for (size_t i = 0; i < dragControls.size() && layout.left() > 0; ++i) {    // earlier games had fewer controls
            std::string name = layout.readText();
            if (name != dragControls[i]->name()) {
                logError(formatText("bad name in config [{0}]{1}", static_cast<int>(i), name));
                return;
            }
            Transform& control = dragControls[i]->transform();
            auto x = layout.read<int16_t>(), y = layout.read<int16_t>();
            control.setLocalPosition({mirrored ? -x : x, y, control.localPosition().z});
        }
    } catch (const std::exception&) {
        logError("bad controls");
    }
}

Routine ControlsConfig::ReadWhenShown(List<Ref<Object>> dragControls, bool mirrored) {
    co_await nextFrame();
    // A control gets its first place while it is shown. One that is hidden now would get it later, and leave the player's place.
    std::vector<Ref<Object>> hidden;
    std::ranges::copy_if(dragControls, std::back_inserter(hidden), [](const auto& control) { return !control->isSwitchedOn(); });
    for (const Ref<Object>& control : hidden) control->setActive(true);
    Layout::settle();
    Read(dragControls, mirrored);
    for (const Ref<Object>& control : hidden) control->setActive(false);
}

}
