#pragma once

#include "engine/ui/Label.h"

namespace tess {

// Tells beside a slider where it stands, in percent.
class SliderValue : public Component {
    COMPONENT(SliderValue, Component)

public:
    Ref<Label> label;

protected:
    void start() override;

private:
    void show();
};

}
