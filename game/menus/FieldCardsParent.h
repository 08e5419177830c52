#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "game/menus/SlotCard.h"

namespace tess {

// A page with the player's cards, one tile for each card and level, and the details of the chosen card.
class FieldCardsParent : public Component {
    COMPONENT(FieldCardsParent, Component)

public:
    Ref<Grid> grid;
    Ref<Object> noCardslabel;
    Ref<Label> count;
    Asset<Template> cardTemplate;    // has a SlotCard
    Ref<ScrollView> scroll;
    Ref<SlotCard> selectedCard;
    Ref<SpecificationsSkills> details;    // effects of the chosen card, also at the next level
    Ref<Object> panel;                    // buttons for the chosen card; may be empty

    void OnInvalidate(bool resetPosition);
    void OnSelectCard();    // runs when a tile is pressed

    static bool isMergeable(const CardProgress& card, bool isWorn);
    static bool isAwaited(const char* change, const CardProgress& card);    // change: "merge" or "sell"
    static void tellRefusal();                                              // shows that the server has refused

protected:
    void update() override;
    void choose(const CardProgress& card);
    void show(const CardProgress& card);

    virtual bool isUseless(const CardProgress&) const { return false; }    // the page can't use this card
    virtual void chosen(const CardProgress& card) = 0;

private:
    void mark(const CardProgress& card);
};

}
