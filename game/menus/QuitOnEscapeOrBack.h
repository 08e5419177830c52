#pragma once

#include "engine/scene/Component.h"

namespace tess {

// On a screen that leads nowhere but out of the program.
class QuitOnEscapeOrBack : public Component {
    COMPONENT(QuitOnEscapeOrBack, Component)

protected:
    void update() override;
};

}
