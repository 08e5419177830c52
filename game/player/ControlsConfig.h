#pragma once

#include "engine/base/List.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

namespace tess {

// Where the player has put his touch controls, for each size of the screen. They are stored as right-handed players see
// them; `mirrored` says that they are seen the other way round.
class ControlsConfig {
public:
    static constexpr const char* CFGFORMAT =
        "controls_{0}{1}";    // the key of the settings, with width and height in pixels
    static void Write(const List<Ref<Object>>& dragControls, bool mirrored);
    static void Read(const List<Ref<Object>>& dragControls,
                     bool mirrored);    // what is missing or damaged stays where it is
    // For a screen that just opens: its first layout puts all of them where they are by themselves.
    static Routine ReadWhenShown(List<Ref<Object>> dragControls, bool mirrored);
};

}
