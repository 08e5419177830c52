#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/menus/PackDialog.h"
#include "game/menus/UIInventoryItem.h"

namespace tess {

// Sells a chest or a deck for the platform's money, or opens one that the player has.
class ChestItem : public UIInventoryItem {
    COMPONENT(ChestItem, UIInventoryItem)

public:
    Ref<Object> openChest;    // the button
    Ref<Widget> edge;         // in the colour of its rarity
    void ChangeStay();
    void OnBuyClick() override;
    void OpenChest();

protected:
    void start() override { ChangeStay(); }
};

// Shows the contents of a chest before the player pays.
class ConfirmBuyDialog : public Component {
    COMPONENT(ConfirmBuyDialog, Component)

public:
    Ref<Sprite> icoChest;
    Ref<Label> nameLabel, infoLabel;
    Ref<PriceButton> btnPay;

    static void open(const FastInventar& thing);
    void OnBuyChest();

protected:
    void update() override;

private:
    void SetInfo(const FastInventar& thing);
    FastInventar fi_;
};

// A starter pack, as long as it is for sale.
class StarterPackShop : public PackView {
    COMPONENT(StarterPackShop, PackView)

public:
    Ref<Label> lostTime;

protected:
    void update() override;
};

// A character, or a look for one that the player has.
class CharacterShop : public PackView {
    COMPONENT(CharacterShop, PackView)

public:
    Ref<Sprite> ico;
    Ref<Label> labelName, about;
    void PackInit() override;
};

// The shop, which sells for the platform's money.
class NewShopMenu : public Component {
    COMPONENT(NewShopMenu, Component)

public:
    Ref<Grid> chests, container;    // the latter for packs
    Ref<Object> noSale;             // instead of them
    Asset<Template> chestTemplate, starterTemplate, characterTemplate;    // with a ChestItem, StarterPackShop, CharacterShop


    void ShowPack();
    void WasBought();

protected:
    void enabled() override;

private:
    List<Ref<ChestItem>> chestItems;
};

}
