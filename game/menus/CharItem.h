#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tess {

// A character in a list.
class CharItem : public Component {
    COMPONENT(CharItem, Component)

public:
    Ref<Image> ico;
    Ref<Widget> rarety, loced;    // loced: the lock on characters that the player doesn't have
    Ref<Label> name, lvl;
    void Fill(int id);

    int itemId = -1;

private:
    void OnClick();
    void mark(int character);    // marks the character that the page shows
};

}
