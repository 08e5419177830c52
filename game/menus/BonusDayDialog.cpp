#include "game/menus/BonusDayDialog.h"

#include "engine/base/format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/secondLife.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/OpenChestDialog.h"
#include "game/server/ServerScript.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/ModalChild.h"
#include "game/ui/SystemMessages.h"

namespace tess {

namespace {

const FastInventarCnt gifts[] = {{InventarType::items, commonChest, 1},
                                 {InventarType::money, 0, 100},
                                 {InventarType::items, commonChest, 1},
                                 {InventarType::items, secondLife, 5},
                                 {InventarType::items, rareChest, 1}};

}

void BonusDayDialog::describe(Describe<BonusDayDialog>& dialog) {
    dialog.field("days", &BonusDayDialog::days)
        .field("take", &BonusDayDialog::take)
        .method("Show", &BonusDayDialog::Show)
        .method("onTakeClick", &BonusDayDialog::onTakeClick);
}

void BonusDayDialog::Show(int bonusDay) {
    _bonusDay = bonusDay % static_cast<int>(std::size(gifts));
    object().setActive(true);
    take->setEnabled(true);
    for (size_t i = 0; i < days.size(); ++i) {
        const int day = static_cast<int>(i);
        const Ref<ItemDescIcon> icon = days[i]->get<ItemDescIcon>();
        icon->setFi(gifts[i].fi);
        icon->setCountText(gifts[i].cnt > 1 ? std::to_string(gifts[i].cnt) : "");
        days[i]->get<Sprite>()->setSprite(day == _bonusDay ? "reward" : "card");
        days[i]->findBelow("day")->get<Label>()->setText(formatText(Localize::T("Day {0}"), day + 1));
        days[i]->findBelow("ok")->setActive(day < _bonusDay);
    }
}

// Chests are already in the player's inventory, and this opens them at once.
void BonusDayDialog::onTakeClick() {
    const FastInventarCnt& gift = gifts[_bonusDay];
    const bool isChest = gift.fi.is(InventarType::items) && gift.fi.Num != secondLife;
    take->setEnabled(false);
    Tess::SS->takeDayGift(isChest ? FastInventarCnt() : gift, _bonusDay + 1,
                          {*this, [this, gift, isChest](bool isNew) {
                               get<ModalChild>()->CloseOk();
                               if (isChest && OpenChestDialog::hasChest(gift.fi.Num))
                                   return OpenChestDialog::openOwned(gift.fi.Num);
                               if (!isNew) SystemMessages::tellInMenu(Localize::T("You have taken this gift already"));
                           }});
}
}
