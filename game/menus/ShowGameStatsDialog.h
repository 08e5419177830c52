#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/Sprite.h"

namespace tess {

// How far the player has come on the glory track and with his character. It leads out of the battle.
class ShowGameStatsDialog : public Component {
    COMPONENT(ShowGameStatsDialog, Component)

public:
    List<Ref<Sprite>> fillAmount;    // glory, the character's experience
    Delegates onContinue;

    void FillSlider();
    void OnOpen() { FillSlider(); }
    void onContinueClick();

protected:
    void enabled() override { FillSlider(); }
};

}
