#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess::samples {

class Turntable;

// A window of immediate controls: what is typed becomes a line of the list.
class ImmediateControls : public Component {
    COMPONENT(ImmediateControls, Component)

public:
    Ref<Turntable> turntable;

protected:
    void start() override;
    void gui() override;

private:
    List<std::string> lines_;
    Vector2 position_{0};
    std::string typed_;
    bool turns_ = true;
};

}
