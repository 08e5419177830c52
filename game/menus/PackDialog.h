#pragma once

#include "engine/scene/Component.h"
#include "game/progress/PackInfo.h"

namespace tess {

// Shows and sells the pack that the home page has given it.
class PackDialog : public Component {
    COMPONENT(PackDialog, Component)

public:
    PackInfo info;
};

}
