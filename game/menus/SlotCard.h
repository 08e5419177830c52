#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/CardProgress.h"

namespace tess {

std::string rarityOfCard(int card);    // as it is called

// Lists the effects of a card: a picture, a name and a value for each. The value of the next level can stand beside.
class SpecificationsSkills : public Component {
    COMPONENT(SpecificationsSkills, Component)

public:
    List<Ref<Object>> rows;    // each with "icon", "name", "value" and perhaps "next"
    Ref<Label> title, rarity, whom;    // where there is room for them
    Ref<Label> info;
    bool showsNext = false;    // what the next level brings
    void Fill(int card, int level, int steps);

private:
    void show(size_t row, Name icon, const std::string& name, const std::string& value, const std::string& next);
};

// Turns a card round. Its side changes while it is seen from the edge.
Routine turnOver(Ref<Object> card, std::function<void()> change);

// Shows a card. Its info button turns it over.
class SlotCard : public Component {
    COMPONENT(SlotCard, Component)

public:
    static inline Ref<SlotCard> current;    // whose handlers run

    Ref<Object> face, back, notUse;
    Ref<Sprite> empty;    // in the place of a card
    Ref<Label> name, countLabel, about;
    Ref<Sprite> rang, icon;    // the frame, which tells the rarity
    Ref<Sprite> ground;
    List<Ref<Sprite>> skulls;         // one for each level
    List<Ref<Sprite>> restriction;    // for zombies, for people
    Ref<SpecificationsSkills> info;
    Delegates onClick;

    int index = -1;    // the card; −1: none
    int lvl = 0;
    int slot = -1;    // its place at a character

    // The count shows when it is above 0; `owned` takes it from the player's cards.
    void FillCard(int card, int level, bool owned, int count = 0);
    void FillCard(const CardProgress& card) { card ? FillCard(card.index, card.levelCard, true) : ResetCard(); }
    void setOpen(bool isOpen);    // a place that is closed shows a lock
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
