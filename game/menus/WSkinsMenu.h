#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/WeaponsRoom.h"
#include "game/ui/prices.h"

namespace tess {

class Button;

// A paint for a weapon, in a list.
class WSkinItem : public WeaponItem {
    COMPONENT(WSkinItem, WeaponItem)

public:
    static constexpr int ownLook = -2;
    int skinId = ownLook;
    void Invalidate() override;

protected:
    void click() override;
};

// The paints of the weapon that is shown in the room. The weapon shows the chosen paint at once. The paint stays after the
// page is closed if the player owns it.
class WSkinsMenu : public Component {
    COMPONENT(WSkinsMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has a WSkinItem
    Ref<Label> title, state;
    Ref<PriceButton> buyBtn;
    Ref<Button> findBtn, useBtn;

    void onSelectWeapon(const Ref<WSkinItem>& item);
    void SelectItems();
    void WeaponsUpdate();
    void onFindClick();
    void onBuyClick();

protected:
    void enabled() override;
    void disabled() override;

private:
    void makeItem(int skin);
    List<Ref<WSkinItem>> items;
    Ref<WSkinItem> selecteditem;
    Ref<WeaponsRoom> room_;
    int weapon_ = -1;
};

}
