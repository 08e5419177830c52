#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

namespace tess {

// A character that a new player can choose. A press on the chosen character shows or hides his description.
class SelectCharacter : public Component {
    COMPONENT(SelectCharacter, Component)

public:
    int index = 0;
    Ref<Image> icon;
    Ref<Label> name, Description;

    bool isChosen() const;
    void Info();

protected:
    void enabled() override;
    void update() override;

private:
    bool wasChosen_ = false;    // state in the last frame
};

// Asks a new player for his first character. The server gives him the chosen one.
class DialogSelectCharacters : public Component {
    COMPONENT(DialogSelectCharacters, Component)

public:
    List<Ref<SelectCharacter>> slots;
    void OnSelect();
};

}
