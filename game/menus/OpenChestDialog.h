#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/menus/ChestRoom.h"
#include "game/menus/SlotCard.h"

namespace tess {

// Shows one thing from a chest: coins, a character or a card.
class ChestFind : public Component {
    COMPONENT(ChestFind, Component)

public:
    Ref<SlotCard> card;
    Ref<Object> coins, character;
    Ref<Label> amount, name, owned;
    Ref<Image> portrait;

    void showMoney(int money);
    void showCharacter(int character);
    void showCard(int card, bool isNew);
};

// Opens a chest. The lid goes up, each press shows the next thing, and at the end all things are side by side. A press
// during a movement skips to its end.
class OpenChestDialog : public Component {
    COMPONENT(OpenChestDialog, Component)

public:
    Ref<Label> title, about;
    Ref<Object> open, close;    // buttons for the first and the last step
    Ref<ChestFind> shown;       // the thing that was taken out last
    Ref<Widget> text;           // text about that thing
    Ref<Label> rarity, findName, findAbout, findNews;
    Ref<Grid> strip, grid;    // marks for the things, and all things at the end
    Ref<Object> goOn;         // tells the player to press, while the things are shown one after the other
    Ref<Object> Bg;
    Ref<Image> rays;    // behind rare things
    Ref<AudioSource> findSound, rareSound;
    Asset<Template> stripTemplate, findTemplate;

    static bool hasChest(int item);
    static void openOwned(int item);    // opens a chest or a deck of the player
    // `gift` is the title for a gift that isn't a chest.
    static void showContent(const ChestContent& content, const std::string& gift = {});
    void SetBonus(const ChestContent& content, const std::string& gift = {});
    void OnNextItem();

protected:
    void update() override;
    void disabled() override;

private:
    static void showDeck(const ChestContent& content);
    enum class Moment { closed, things, all };
    void showMoment();
    void setOthersShown(bool shown);
    void showNext();
    void showAll();
    void fill(ChestFind& find, size_t thing) const;
    bool isNew(int card) const;
    size_t things() const;             // number of things; coins count as one
    int cardOf(size_t thing) const;    // −1: the thing is no card

    ChestContent content_;
    Moment moment_ = Moment::closed;
    size_t itemNum_ = 0;    // number of things that were taken out
    Ref<ChestRoom> room_;
    std::optional<float> height_;    // height of the last thing
};

}
