#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "game/hud/FastInventarPanel.h"
#include "game/menus/WeaponInfo.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/WeaponsRoom.h"

namespace tess {

// The arsenal. It lists all weapons by group; the player can look at them, buy them, upgrade them and equip them.
class WeaponsMenu : public Component {
    COMPONENT(WeaponsMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has a WeaponItem
    Ref<WeaponInfo> info;
    List<Ref<Toggle>> filters;    // by weapon group
    Ref<FastInventarPanel> slots;

    void onSelectWeapon(const Ref<WeaponItem>& item);
    void SelectItems(int group);
    void WeaponsUpdate();
    void onBuyClick();
    void onFindClick();
    void onUseClick();

protected:
    void enabled() override;
    void disabled() override;

private:
    void onFilter();
    void makeItems();
    int firstGroup() const;
    List<Ref<WeaponItem>> items;
    Ref<WeaponItem> selecteditem;
    Ref<WeaponsRoom> room_;    // empty in scenes without this room
};

}
