#pragma once

#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"

namespace tess {

// Scrolls a list until the clicked widget is visible.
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
