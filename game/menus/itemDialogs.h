#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TextInput.h"
#include "game/catalogue/FastInventar.h"
#include "game/ui/prices.h"

// Dialogs that sell things for coins. They ask for the number of pieces or the time of the rent.
namespace tess {

// Base of the dialogs; shows the thing that is for sale.
class ThingDialog : public Component {
    COMPONENT(ThingDialog, Component)

public:
    Ref<Label> title, about;
    Ref<Sprite> tx;

protected:
    void present(const FastInventar& thing);
};

// Sells an item. The player chooses the number of pieces, up to the server's limit.
class BuyItemDialog : public ThingDialog {
    COMPONENT(BuyItemDialog, ThingDialog)

public:
    Ref<TextInput> cnt;
    Ref<Label> limit;
    Ref<Slider> slider;
    Ref<PriceButton> btn;
    int itemId = 0;    // set before the dialog opens

    static void open(int item);
    void onSlider();
    void onEditCount();
    void onInc();
    void onDec();
    void onBuy();

protected:
    void enabled() override;

private:
    void UpdateText(bool inInput);
    bool isAllowed() const;
    int64_t total() const { return int64_t(itemCount_) * price_; }
    int itemCount_ = 1, price_ = 0;
    bool isUpdate_ = false;    // the dialog itself changes its widgets
};

// Offers a thing for a day, for a week and for good.
class TariffDialog : public ThingDialog {
    COMPONENT(TariffDialog, ThingDialog)

public:
    List<Ref<PriceButton>> buttons;
    void onBuyClick();    // buys for the time on the pressed button

protected:
    void showPrices();
    virtual std::string tariffName(size_t tariff) const;
    virtual int priceOf(size_t tariff) const = 0;         // 0: not for sale
    virtual std::string wish(size_t tariff) const = 0;    // the wish that a press sends
    virtual void buy(int tariff) = 0;
};

class RentItemDialog : public TariffDialog {
    COMPONENT(RentItemDialog, TariffDialog)

public:
    int itemId = 0;    // set before the dialog opens
    static void open(int item);

protected:
    void enabled() override;
    int priceOf(size_t tariff) const override;
    std::string wish(size_t) const override;
    void buy(int tariff) override;
};

class WeaponDialog : public TariffDialog {
    COMPONENT(WeaponDialog, TariffDialog)

public:
    int weaponId = 0;    // set before the dialog opens
    static void open(int weapon);
    static void offer(int weapon);    // opens the dialog, or tells what the player needs before he can buy the weapon

protected:
    void enabled() override;
    int priceOf(size_t tariff) const override;
    std::string wish(size_t) const override;
    void buy(int tariff) override;
};

// Sells the right to buy a thing before the player has the level for it.
class UnlockDialog : public Component {
    COMPONENT(UnlockDialog, Component)

public:
    Ref<Label> label;
    Ref<PriceButton> price;

    static void open(const FastInventar& thing);
    void setFi(const FastInventar& thing);
    void onUnlock();

private:
    int cost() const;
    FastInventar fi_;
    int needLevel_ = 0;
};

}
