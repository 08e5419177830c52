#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/CardProgress.h"

namespace tess {

std::string rarityOfCard(int card);    // in the player's language

// Lists the effects of a card with icon, name and value, and if wanted the value of the next level.
class SpecificationsSkills : public Component {
    COMPONENT(SpecificationsSkills, Component)

public:
    List<Ref<Object>> rows;            // each has "icon", "name", "value" and optionally "next"
    Ref<Label> title, rarity, whom;    // each may be missing
    Ref<Label> info;
    bool showsNext = false;    // shows the values of the next level
    void Fill(int card, int level, int steps);

private:
    void show(size_t row, Name icon, const std::string& name, const std::string& value, const std::string& next);
};

// Turns a card over, and calls `change` when only its edge is visible.
Routine turnOver(Ref<Object> card, std::function<void()> change);

// Shows a card. The info button turns it over.
class SlotCard : public Component {
    COMPONENT(SlotCard, Component)

public:
    static inline Ref<SlotCard> current;    // the card whose handlers run

    Ref<Object> face, back, notUse;
    Ref<Sprite> empty;    // shown when there is no card
    Ref<Label> name, countLabel, about;
    Ref<Sprite> rang, icon;    // icon, and frame in the colour of the rarity
    Ref<Sprite> ground;
    List<Ref<Sprite>> skulls;         // marks for the levels
    List<Ref<Sprite>> restriction;    // marks of cards for zombies and for humans
    Ref<SpecificationsSkills> info;
    Delegates onClick;

    int index = -1;    // number of the card; −1: none
    int lvl = 0;
    int slot = -1;    // slot of the character

    // Shows a card. `count` is visible above 0; with `owned`, the number of the player's cards is used instead.
    void FillCard(int card, int level, bool owned, int count = 0);
    void FillCard(const CardProgress& card) { card ? FillCard(card.index, card.levelCard, true) : ResetCard(); }
    void setOpen(bool isOpen);    // a closed slot has a lock
    bool isOpen() const { return isOpen_; }
    void ResetCard();
    void FillSkulls(int level);
    void ShowInfo();
    CardProgress card() const { return index < 0 ? CardProgress() : CardProgress(index, lvl); }

private:
    void click();
    void showCount(int count);
    bool isOpen_ = true;
};

}
