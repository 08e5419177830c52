#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/menus/PackDialog.h"
#include "game/menus/UIInventoryItem.h"

namespace tess {

// Sells a chest or a deck for the platform's money. When the player has one, the button opens it.
class ChestItem : public UIInventoryItem {
    COMPONENT(ChestItem, UIInventoryItem)

public:
    Ref<Object> openChest;    // button that opens the chest
    Ref<Widget> edge;         // frame in the colour of the rarity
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

// A starter pack. Its tile disappears when the pack is no longer sold.
class StarterPackShop : public PackView {
    COMPONENT(StarterPackShop, PackView)

public:
    Ref<Label> lostTime;

protected:
    void update() override;
};

// Lists starter packs.
class StarterpackDialog : public Component {
    COMPONENT(StarterpackDialog, Component)

public:
    Ref<Grid> container;
    Asset<Template> packTemplate;    // has a StarterPackShop
    void ShowPaks(const List<PackInfo>& packs);
};

// A pack with a character, or with an appearance of a character that the player owns.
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
    Ref<Grid> chests, container;                                          // tiles of chests; tiles of packs
    Ref<Object> noSale;                                                   // shown when there are no packs
    Asset<Template> chestTemplate, starterTemplate, characterTemplate;    // with a ChestItem, StarterPackShop, CharacterShop

    void ShowPack();
    void WasBought();

protected:
    void enabled() override;

private:
    List<Ref<ChestItem>> chestItems;
};

}
