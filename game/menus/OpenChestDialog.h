#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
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

// Opens a chest: its lid goes up, each press brings the next thing out of the light, and at the end everything stands side by
// side. A press while something moves skips to its end.
class OpenChestDialog : public Component {
    COMPONENT(OpenChestDialog, Component)

public:
    Ref<Label> title, about;
    Ref<Object> open, close;          // the buttons of the first and of the last moment
    Ref<ChestFind> shown;             // the last thing from the chest
    Ref<Widget> text;                 // about it
    Ref<Label> rarity, findName, findAbout, findNews;
    Ref<Grid> strip, grid;            // a mark for each thing, and all things at the end
    Ref<Object> Bg;
    Ref<Image> rays;                        // behind what is rare
    Ref<AudioSource> findSound, rareSound;
    Asset<Template> stripTemplate, findTemplate;

    static bool hasChest(int item);
    static void openOwned(int item);    // a chest or a deck that the player has
    // As TakeChest() tells it. A gift that is no chest has a name.
    static void showContent(const List<int>& content, const std::string& gift = {});
    void SetBonus(const List<int>& content, int rarity, const std::string& gift = {});
    void OnNextItem();

protected:
    void update() override;
    void disabled() override;

private:
    static void showDeck(const List<int>& content);
    enum class Moment { closed, things, all };
    void showMoment();
    void setOthersShown(bool shown);
    void showNext();
    void showAll();
    void fill(ChestFind& find, size_t thing) const;
    bool isNew(int card) const;
    size_t things() const;    // coins count as one
    size_t cardOf(size_t thing) const;

    List<int> bonus_;
    Moment moment_ = Moment::closed;
    size_t itemNum_ = 0;    // how many have come out
    Ref<ChestRoom> room_;
    std::optional<float> height_;    // of what has come out
};

}
