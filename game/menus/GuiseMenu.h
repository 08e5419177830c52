#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "game/menus/ListItem.h"
#include "game/menus/menuFigures.h"
#include "game/ui/prices.h"

namespace tess {

class Button;
class MainMenu;

// A skin or a piece of clothing in the wardrobe.
class GuiseItem : public ListItem {
    COMPONENT(GuiseItem, ListItem)

public:
    int place = 0;      // 0 is for skins
    int itemId = -1;    // nothing
    void Invalidate() override;

protected:
    void click() override;
};

// The page of clothes and skins. The figure tries on the chosen thing.
class GuiseMenu : public Component {
    COMPONENT(GuiseMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // with a GuiseItem
    List<Ref<Toggle>> filters;       // by place
    List<Vector3> positionsCam;      // how much nearer its camera is, by place
    Ref<Label> title, state;
    Ref<PriceButton> price;
    Ref<Button> apply, findCase;
    List<Ref<Toggle>> teams;    // zombies, people

    void onItemSelect(const Ref<GuiseItem>& item);
    void onFilter();
    void OnTeamToggle();
    void UpdateChar();
    void onBuyClick();
    void onApplyClick();
    void onFindClick();
    void CharRight() { figure_->turnBy(-45); }
    void CharLeft() { figure_->turnBy(45); }

protected:
    void created() override;
    void enabled() override;
    void update() override;

private:
    static Ref<MainMenu> menu();
    void Invalidate();
    void makeItem(int thing);
    void ApplyDress();
    int look() const;

    int selectedChar = 0;
    int clothesTypeNum = 0;    // the place that is shown
    int playerSkin = 0;
    List<int> tempClothes;    // being tried on, by place
    List<Ref<GuiseItem>> items;
    Ref<GuiseItem> selectedItem;
    Ref<FigureStage> figure_;
};

}
