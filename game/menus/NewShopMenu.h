#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/menus/UIInventoryItem.h"

namespace tess {

// A chest or a deck, sold by the platform.
class ChestItem : public UIInventoryItem {
    COMPONENT(ChestItem, UIInventoryItem)

public:
    void OnBuyClick() override;
};

// The shop: what is sold for the platform's money.
class NewShopMenu : public Component {
    COMPONENT(NewShopMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> chestTemplate;    // with a ChestItem

protected:
    void enabled() override;

private:
    List<Ref<ChestItem>> chestItems;
};

}
