#pragma once

#include "engine/ui/Button.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// Five gifts, one a day, and then the first one again.
class BonusDayDialog : public Component {
    COMPONENT(BonusDayDialog, Component)

public:
    List<Ref<Object>> days;    // each with an ItemDescIcon, "day" and "ok"
    Ref<Button> take;

    void Show(int bonusDay);
    void onTakeClick();

private:
    int _bonusDay = 0;
};

}
