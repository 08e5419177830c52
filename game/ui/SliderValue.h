#pragma once

#include "engine/ui/Label.h"

namespace tess {

// Shows the value of a slider in percent.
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
