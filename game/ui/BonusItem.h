#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tess {

// A bonus in a list. The list fills both texts.
class BonusItem : public Component {
    COMPONENT(BonusItem, Component)

public:
    Ref<Image> tx;
    Ref<Label> label;
};

}
