#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ProgressBar.h"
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
    int place = 0;      // place of the body; 0 is for skins
    int itemId = -1;    // −1: wears nothing there
    void Invalidate() override;

protected:
    void click() override;
};

// A quality of the character, such as his health: its value, and the amount that the tried thing adds.
class CharItemParam : public Component {
    COMPONENT(CharItemParam, Component)

public:
    Ref<ProgressBar> slider, sliderMain;    // with and without the thing
    Ref<Label> title, value, increment;
    void show(size_t type, float own, float bonus);
};

// The page of clothes and skins. The figure tries on the chosen thing.
class GuiseMenu : public Component {
    COMPONENT(GuiseMenu, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has a GuiseItem
    List<Ref<Toggle>> filters;       // by place of the body
    List<Vector3> positionsCam;      // by place: how far the camera moves towards the figure
    Ref<Label> title, state;
    Ref<PriceButton> price;
    Ref<Button> apply, findCase;
    List<Ref<Toggle>> teams;             // as a zombie, as a human
    List<Ref<CharItemParam>> sliders;    // health, armour, speed, defence; only those to which something adds are shown

    void onItemSelect(const Ref<GuiseItem>& item);
    void onFilter();
    void OnTeamToggle();
    void UpdateChar();
    void onBuyClick();
    void onApplyClick();
    void onFindClick();

protected:
    void created() override;
    void enabled() override;
    void update() override;

private:
    static Ref<MainMenu> menu();
    void Invalidate();
    void makeItem(int thing);
    void ApplyDress();
    void showBonuses(int place, int thing);
    int look() const;

    int selectedChar = 0;
    int clothesTypeNum = 0;    // the place of the body whose things are listed
    int playerSkin = 0;
    List<int> tempClothes;    // clothes that the figure tries on, by place
    List<Ref<GuiseItem>> items;
    Ref<GuiseItem> selectedItem;
    Ref<FigureStage> figure_;
};

}
