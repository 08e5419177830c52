#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The picture of a thing, with its name as a hint and the number of pieces.
class ItemDescIcon : public Component {
    COMPONENT(ItemDescIcon, Component)

public:
    Ref<Label> countLabel;
    Ref<Sprite> sprite;

    const FastInventar& fi() const { return thing_; }
    void setFi(const FastInventar& thing);
    int itemId() const { return thing_.Num; }
    void setItemId(int number) { setFi({thing_.Type, number}); }
    void setCount(int count);    // shown only for things that are used up
    void setCountText(const std::string& text) { countLabel->setText(text); }

private:
    void showHint(bool on);
    FastInventar thing_;
};

}
