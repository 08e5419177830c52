#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Toggle.h"
#include "game/catalogue/kinds.h"
#include "game/menus/UIInventoryItem.h"
#include "game/ui/PagePanel.h"

namespace tess {

// The things for sale, in pages by kind.
class ShopMenu : public Component {
    COMPONENT(ShopMenu, Component)

public:
    Ref<PagePanel> container;
    List<Ref<Toggle>> filters;       // one for each page
    Asset<Template> itemTemplate;    // has a SpecItem

    virtual void SelectItemsForMenu(const Ref<Toggle>&) {}
    virtual void InitFilter(const Ref<Toggle>&, int) {}
    virtual void onSelectTess(int) {}
    virtual void onSelectItem(const Ref<SpecItem>& item);
    virtual void onBuyTess(const FastInventar&) {}

protected:
    void enabled() override;
    void start() override;
    int inventoryPageType = -1;

private:
    void init();
    void onFilter();
    bool isReady_ = false;
    Ref<SpecItem> selected_;
};

// The shop for items that are used up in battles, for cases with their keys, and for rented things.
class SpecMenu : public ShopMenu {
    COMPONENT(SpecMenu, ShopMenu)

public:
    List<Ref<Object>> specificInfo;    // shown on the page with the same number only
    List<InventarType> pageTypes{InventarType::items, InventarType::items};

    void SelectItemsForMenu(const Ref<Toggle>& filter) override;
    void InitFilter(const Ref<Toggle>& filter, int index) override;
    void onSelectTess(int number) override;
    void onSelectItem(const Ref<SpecItem>&) override {}
    void onBuyTess(const FastInventar& thing) override;
    void OpenPage(InventarType kind);    // opens the first page of that kind

private:
    bool isCase(const FastInventar& thing) const;
};

}
