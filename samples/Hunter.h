#pragma once

#include "engine/animation/Animator.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/navigation/NavigationAgent.h"

namespace tess::samples {

// Goes after somebody wherever he runs, and shows its way.
class Hunter : public Component {
    COMPONENT(Hunter, Component)

public:
    Ref<Object> prey;
    Ref<LineRenderer> line;

protected:
    void start() override;
    void update() override;

private:
    Routine think();
};

}
