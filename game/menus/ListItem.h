#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// A thing in a list, with picture and name. It also shows a price, or the reason why the thing can't be bought.
class ListItem : public Component {
    COMPONENT(ListItem, Component)

public:
    Ref<Label> title, state;
    Ref<Sprite> tx;
    Ref<Object> coin;    // coin symbol in front of a price

    virtual void Invalidate() {}
    void setSelected(bool is);

protected:
    virtual void click() {}
    void show(const std::string& name, Name picture, const std::string& state, bool isPrice);
};

}
