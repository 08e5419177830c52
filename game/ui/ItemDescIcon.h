#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The picture of something from a catalogue, with its name as a hint. Until the menu's pictures have come, a mark shows that
// they are on their way.
class ItemDescIcon : public Component {
    COMPONENT(ItemDescIcon, Component)

public:
    Ref<Label> countLabel;
    Ref<Image> tx;         // for looks
    Ref<Sprite> sprite;    // for all that has an icon

    void setFi(const FastInventar& thing);
    int itemId() const { return thing_.Num; }
    void setItemId(int number);
    void setCount(int count);    // only things that are used up have one
    void setCountText(const std::string& text) { countLabel->setText(text); }

protected:
    void enabled() override { load(); }

private:
    void onAssetsLoaded(int) { load(); }
    void load();
    void showHint(bool on);

    FastInventar thing_;
    std::string itemname;
    Ref<Object> loading;
};

}
