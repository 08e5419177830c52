#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// Shows a part of a bonus as a picture, or the whole bonus as a text.
class BonusBox : public Component {
    COMPONENT(BonusBox, Component)

public:
    Ref<Label> label;
    Ref<Sprite> zp;
    void setPart(int part);    // 0: the whole bonus
};

}
