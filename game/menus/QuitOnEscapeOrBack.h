#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Lets the back key end the program, on screens without a way back.
class QuitOnEscapeOrBack : public Component {
    COMPONENT(QuitOnEscapeOrBack, Component)

protected:
    void update() override;
};

}
