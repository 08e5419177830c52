#pragma once

#include "engine/base/List.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

namespace tess {

// The places of the touch controls, for each size of the screen. They are stored as right-handed players see
// them; `mirrored` says that they are seen the other way round.
class ControlsConfig {
public:
    static constexpr const char* CFGFORMAT =
        "controls_{0}{1}";    // the key of the settings, with width and height in pixels
    static void Write(const List<Ref<Object>>& dragControls, bool mirrored);
    static void Read(const List<Ref<Object>>& dragControls,
                     bool mirrored);    // controls without a valid place stay where they are
    // For a screen that just opens. Its first layout gives all controls their standard places.
    static Routine ReadWhenShown(List<Ref<Object>> dragControls, bool mirrored);
};

}
