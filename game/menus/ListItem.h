#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// A thing in a list: its picture, its name, and its price or the reason why it can't be had.
class ListItem : public Component {
    COMPONENT(ListItem, Component)

public:
    Ref<Label> title, state;
    Ref<Sprite> tx;
    Ref<Object> coin;    // before a price

    virtual void Invalidate() {}
    void setSelected(bool is);

protected:
    virtual void click() {}
    void show(const std::string& name, Name picture, const std::string& state, bool isPrice);
};

}
