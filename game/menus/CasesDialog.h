#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/catalogue/kinds.h"
#include "game/menus/CaseWheel.h"
#include "game/menus/UIInventoryItem.h"

namespace tess {

struct CasePrize {
    FastInventar gift, instead;    // a case replaces a gift that the player has already
};

// Sells a case and its key, and opens it: a wheel with the possible prizes turns until the server has drawn one.
class CasesDialog : public Component {
    COMPONENT(CasesDialog, Component)

public:
    Ref<Button> btn;            // opens it
    Ref<PriceButton> btnPay;    // buys the case, or the key that is missing
    Ref<Object> container;      // the wheel
    Asset<Template> thingTemplate;
    Ref<Label> whatlabel, descLabel, count;
    Ref<AudioSource> tick;
    float initialSpeed = 600, slowDown = 100;

    void ShowDialog(const FastInventar& thing);    // the case that holds it, or the case itself
    void Open(const FastInventar& box);
    void onOpenBtn();
    void onPayBtn();
    void onWheel();    // a press brings it to rest
    void ItemsCubesUpdate();

protected:
    void update() override;
    void disabled() override;

private:
    FastInventar wanted() const;    // what has to be bought before it can be opened
    void fillWheel();
    void placeThings();
    void onUnbox(const std::optional<CasePrize>& prize);
    void ShowGift();

    FastInventar fi, key;
    CaseWheel wheel_;
    List<FastInventar> listNums;    // on the wheel
    List<Ref<Object>> spinner;
    std::optional<CasePrize> prize_;    // none until the server has drawn it
    bool isOpening_ = false;
    float restsSince_ = 0;    // on the game clock
};

// Shows a thing that the player has just got.
class CaseGiftDialog : public Component {
    COMPONENT(CaseGiftDialog, Component)

public:
    Ref<Sprite> tx;
    Ref<Label> title, name, about;

    static void show(const FastInventar& thing, const std::string& about);
    static void show(const CasePrize& prize);
    static void showBought(const FastInventarCnt& thing);
};

// A case in the list of all.
class CaseItem : public UIInventoryItem {
    COMPONENT(CaseItem, UIInventoryItem)

public:
    void OnBuyClick() override;
};

class AllcasesDialog : public Component {
    COMPONENT(AllcasesDialog, Component)

public:
    Ref<Grid> cases;
    Asset<Template> caseTemplate;    // with a CaseItem

protected:
    void enabled() override;
};

}
