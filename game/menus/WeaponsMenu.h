#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "game/hud/FastInventarPanel.h"
#include "game/menus/WeaponInfo.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/WeaponsRoom.h"

namespace tess {

// The arsenal: all weapons by their groups, each to be looked at, bought, improved and taken along.
class WeaponsMenu : public Component {
    COMPONENT(WeaponsMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // with a WeaponItem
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
    Ref<WeaponsRoom> room_;    // none in a menu without a place for it
};

}
