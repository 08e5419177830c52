#pragma once

#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"

namespace tess {

// A click brings something in a scrolled list into view.
class UiClickToMove : public Component {
    COMPONENT(UiClickToMove, Component)

public:
    Ref<Object> tr;
    Ref<ScrollView> sv;
    Ref<Panel> panel;

private:
    void click();
};

}
