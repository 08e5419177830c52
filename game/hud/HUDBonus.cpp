#include "game/hud/HUDBonus.h"

#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/ResourceManager.h"

namespace tess {

void HUDBonus::describe(Describe<HUDBonus>& rows) {
    rows.field("itemTemplate", &HUDBonus::itemTemplate)
        .field("panel", &HUDBonus::panel)
        .field("bonusShowTime", &HUDBonus::bonusShowTime)
        .method("ShowBonus", &HUDBonus::ShowBonus);
}

void HUDBonus::ShowBonus(int bonus) {
    if (!itemTemplate || bonus < 0) return;
    const size_t row = static_cast<size_t>(bonus);
    Ref<BonusItem> item = copy(itemTemplate, object()).get<BonusItem>();
    const auto& pictures = Tess::RM().bonusTex;
    item->tx->setTexture(row < pictures.size() ? pictures[row] : nullptr);
    item->label->setText(row < Localize::bonusName.size() ? Localize::bonusName[row] : "");
    showBonuses.push_back({gameTime(), item});
    panel->setAlpha(1);
}

void HUDBonus::update() {
    if (!showBonuses.empty() && gameTime() - showBonuses.front().beginShowTime > bonusShowTime) {
        if (Ref<BonusItem> item = showBonuses.front().item) destroy(item->object());
        showBonuses.pop_front();
    }
    panel->setAlpha(showBonuses.empty() ? 0 : 1);
}

}
