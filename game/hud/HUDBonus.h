#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Panel.h"
#include "game/ui/BonusItem.h"

#include <deque>

namespace tess {

// What the player has just earned a bonus for.
class HUDBonus : public Component {
    COMPONENT(HUDBonus, Component)

public:
    static HUDBonus& standIn() { return standInOf<HUDBonus>(); }

    Asset<Template> itemTemplate;
    Ref<Panel> panel;
    float bonusShowTime = 1.5f;    // seconds that a row stays
    void ShowBonus(int bonus);     // by row of the bonus table

protected:
    void update() override;

private:
    struct ShowBonusesStruct {
        float beginShowTime;
        Ref<BonusItem> item;
    };
    std::deque<ShowBonusesStruct> showBonuses;
};

}
