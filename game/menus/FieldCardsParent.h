#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "game/menus/SlotCard.h"

namespace tess {

// A page that shows the player's cards, a tile for each card and level, and beside them the one that he has chosen.
class FieldCardsParent : public Component {
    COMPONENT(FieldCardsParent, Component)

public:
    Ref<Grid> grid;
    Ref<Object> noCardslabel;
    Ref<Label> count;
    Asset<Template> cardTemplate;    // with a SlotCard
    Ref<ScrollView> scroll;
    Ref<SlotCard> selectedCard;
    Ref<SpecificationsSkills> details;    // of it, with the next level

    void OnInvalidate(bool resetPosition);
    void OnSelectCard();    // a tile was pressed

    static bool isMergeable(const CardProgress& card, bool isWorn);
    static bool isAwaited(const char* change, const CardProgress& card);    // "merge" or "sell"
    static void tellRefusal();    // of the server

protected:
    void update() override;
    void choose(const CardProgress& card);
    void show(const CardProgress& card);

    virtual bool isUseless(const CardProgress&) const { return false; }    // it can't be chosen for what the page does
    virtual void chosen(const CardProgress& card) = 0;

private:
    void mark(const CardProgress& card);
};

}
