#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/catalogue/kinds.h"
#include "game/menus/CaseWheel.h"
#include "game/menus/UIInventoryItem.h"

namespace tess {

struct CasePrize {
    FastInventar gift, instead;    // `instead`: the case that replaces a gift which the player already owns
};

// Sells cases and keys, and opens cases. A wheel with the possible prizes turns until the server has drawn one.
class CasesDialog : public Component {
    COMPONENT(CasesDialog, Component)

public:
    Ref<Button> btn;            // opens the case
    Ref<PriceButton> btnPay;    // buys the case or the missing key
    Ref<Object> container;      // the wheel
    Asset<Template> thingTemplate;
    Ref<Label> whatlabel, descLabel, count;
    Ref<AudioSource> tick;
    float initialSpeed = 600, slowDown = 100;

    void ShowDialog(const FastInventar& thing);    // shows the case, or the case that contains the thing
    void Open(const FastInventar& box);
    void onOpenBtn();
    void onPayBtn();
    void onWheel();                                  // a press stops the wheel
    bool isOpening() const { return isOpening_; }    // the prize isn't shown yet
    void ItemsCubesUpdate();

protected:
    void update() override;
    void disabled() override;

private:
    FastInventar wanted() const;    // the case or key that the player has to buy before he can open a case
    void fillWheel();
    void placeThings();
    void onUnbox(const std::optional<CasePrize>& prize);
    void ShowGift();

    FastInventar fi, key;
    CaseWheel wheel_;
    List<FastInventar> listNums;    // the things on the wheel
    List<Ref<Object>> spinner;
    std::optional<CasePrize> prize_;    // empty until the server has drawn it
    bool isOpening_ = false;
    float restsSince_ = 0;    // game time at which the wheel stopped
};

// Shows a thing that the player has just received.
class CaseGiftDialog : public Component {
    COMPONENT(CaseGiftDialog, Component)

public:
    Ref<Sprite> tx;
    Ref<Label> title, name, about;

    static void show(const FastInventar& thing, const std::string& about);
    static void show(const CasePrize& prize);
    static void showBought(const FastInventarCnt& thing);
};

// A case in the list of all cases.
class CaseItem : public UIInventoryItem {
    COMPONENT(CaseItem, UIInventoryItem)

public:
    void OnBuyClick() override;
};

class AllcasesDialog : public Component {
    COMPONENT(AllcasesDialog, Component)

public:
    Ref<Grid> cases;
    Asset<Template> caseTemplate;    // has a CaseItem

protected:
    void enabled() override;
};

}
