#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

class TutorialController;

// Shows the tutorial's texts, and a hand or a mouse that does the first steps. Touch buttons appear one by one.
class UITutorial : public BattleListener {
    COMPONENT(UITutorial, BattleListener)

public:
    Ref<Label> label;
    Ref<Object> key;                 // the key in brackets at the beginning of a text
    Ref<Label> keyName;
    List<Ref<Object>> hands, keys;    // pictures of looking and walking, by step: for fingers, and for a mouse with keys
    Ref<Sprite> black;               // over everything at the end
    Ref<Object> slits;               // over the picture inside of a hiding place
    Ref<Object> controls;            // the touch buttons; inactive for players with keys
    Ref<Object> jump, zoom, fire, table;
    List<Ref<Object>> hideObjctsTutorial;    // displays that would confuse a newcomer
    void Skip();

    void avatarEntered() override;

protected:
    void update() override;

private:
    void showText(const TutorialController& tutorial);
    static void reveal(const Ref<Object>& button, bool on, Name control);
};

}
