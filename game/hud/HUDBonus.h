#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Panel.h"
#include "game/rules/BattleListener.h"
#include "game/ui/BonusItem.h"

#include <deque>

namespace tess {

// Names the achievements for which the player has just earned a bonus.
class HUDBonus : public BattleListener {
    COMPONENT(HUDBonus, BattleListener)

public:
    Asset<Template> itemTemplate;
    Ref<Panel> panel;
    float bonusShowTime = 1.5f;    // seconds that a row stays
    void ShowBonus(int bonus);     // `bonus` is a row of the bonus table
    void bonusEarned(int row) override { ShowBonus(row); }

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
