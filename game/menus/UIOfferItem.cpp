#include "game/menus/UIOfferItem.h"

#include "game/menus/HomeMenu.h"

namespace tess {

void UIOfferItem::describe(Describe<UIOfferItem>& tile) { tile.method("OnClick", &UIOfferItem::OnClick); }

void UIOfferItem::OnClick() { HomeMenu::homeMenu->ShowOffer(offer); }

void OfferDialog::describe(Describe<OfferDialog>&) {}

}
