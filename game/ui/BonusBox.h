#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// A bonus that comes in parts: it shows which part this is, or its text.
class BonusBox : public Component {
    COMPONENT(BonusBox, Component)

public:
    Ref<Label> label;
    Ref<Sprite> zp;
    void setPart(int part);    // 0: the whole
};

}
