#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

class TutorialController;

// Shows the tutorial's texts, and a hand or a mouse that demonstrates the first steps. Touch buttons appear one by one.
class UITutorial : public BattleListener {
    COMPONENT(UITutorial, BattleListener)

public:
    Ref<Label> label;
    Ref<Object> key;    // the key in brackets at the start of a text
    Ref<Label> keyName;
    List<Ref<Object>> hands, keys;    // pictures for each step: for touch screens, and for mouse and keys
    Ref<Sprite> black;                // covers everything at the end
    Ref<Object> slits;                // the door slits of a hiding place, in front of the scene
    Ref<Object> controls;             // the touch buttons; inactive when the player uses keys
    Ref<Object> jump, zoom, fire, table;
    List<Ref<Object>> hideObjctsTutorial;    // displays that stay hidden in the tutorial
    void Skip();

    void avatarEntered() override;

protected:
    void update() override;

private:
    void showText(const TutorialController& tutorial);
    static void reveal(const Ref<Object>& button, bool on, Name control);
};

}
