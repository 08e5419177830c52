#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// Shows the gained glory and experience. Closing the dialog ends the battle.
class ShowGameStatsDialog : public Component {
    COMPONENT(ShowGameStatsDialog, Component)

public:
    List<Ref<Sprite>> fillAmount;    // bars of glory and of the character's experience
    List<Ref<Label>> numbers;        // "12 / 30" above each bar
    Delegates onContinue;

    void FillSlider();
    void OnOpen() { FillSlider(); }
    void onContinueClick();

protected:
    void enabled() override { FillSlider(); }

private:
    void show(size_t row, int has, int needs);
};

}
