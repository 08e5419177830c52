#include "game/menus/BonusDayDialog.h"

#include "engine/base/format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/OpenChestDialog.h"
#include "game/server/ServerScript.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/ModalChild.h"

namespace tess {

namespace {

constexpr int commonChest = 17, rareChest = 18, secondLife = 0;
const FastInventarCnt gifts[] = {{InventarType::items, commonChest, 1},
                                 {InventarType::money, 0, 100},
                                 {InventarType::items, commonChest, 1},
                                 {InventarType::items, secondLife, 5},
                                 {InventarType::items, rareChest, 1}};

}

void BonusDayDialog::describe(Describe<BonusDayDialog>& dialog) {
    dialog.field("days", &BonusDayDialog::days)
        .method("Show", &BonusDayDialog::Show)
        .method("onTakeClick", &BonusDayDialog::onTakeClick);
}

void BonusDayDialog::Show(int bonusDay) {
    _bonusDay = bonusDay % static_cast<int>(std::size(gifts));
    object().setActive(true);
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

// Nothing is lost while another request is on its way: the dialog stays.
void BonusDayDialog::onTakeClick() {
    if (take(gifts[_bonusDay])) get<ModalChild>()->CloseOk();
}

// The server has handed out the chests already, and they are opened at once.
bool BonusDayDialog::take(const FastInventarCnt& gift) const {
    if (gift.fi.is(InventarType::money))
        Tess::SS->giveGold(gift.cnt);
    else if (gift.fi.Num == secondLife)
        Tess::SS->giveItem(gift.fi, gift.cnt, {});
    else
        return !OpenChestDialog::hasChest(gift.fi.Num) || OpenChestDialog::openOwned(gift.fi.Num);
    return true;
}

}
