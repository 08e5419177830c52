#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/Sprite.h"

namespace tess {

// Shows the gains of glory and of the character's experience. Closing it ends the battle.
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
