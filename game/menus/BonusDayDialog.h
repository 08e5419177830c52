#pragma once

#include "engine/ui/Button.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// Shows the login bonus: a series of five daily gifts, which starts again after the fifth.
class BonusDayDialog : public Component {
    COMPONENT(BonusDayDialog, Component)

public:
    List<Ref<Object>> days;    // each has an ItemDescIcon and children "day" and "ok"
    Ref<Button> take;

    void Show(int bonusDay);
    void onTakeClick();

private:
    int _bonusDay = 0;
};

}
