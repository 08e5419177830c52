#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

class TutorialController;

// What the tutorial says, and a hand or a mouse that shows how. Buttons for fingers come one by one, as they are needed.
class UITutorial : public BattleListener {
    COMPONENT(UITutorial, BattleListener)

public:
    Ref<Label> label;
    Ref<Object> key;                 // a text can begin with one, in brackets
    Ref<Label> keyName;
    List<Ref<Object>> hands, keys;    // that look around, and that walk: for fingers, and for who has a mouse
    Ref<Sprite> black;               // over everything at the end
    Ref<Object> slits;               // seen from inside of a hiding place
    Ref<Object> controls;            // there where the player uses fingers
    Ref<Object> jump, zoom, fire, table;
    List<Ref<Object>> hideObjctsTutorial;    // what would only confuse
    void Skip();

    void avatarEntered() override;

protected:
    void update() override;

private:
    void showText(const TutorialController& tutorial);
    static void reveal(const Ref<Object>& button, bool on, Name control);
};

}
