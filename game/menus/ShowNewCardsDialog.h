#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "game/menus/SlotCard.h"

namespace tess {

// Shows the cards of a deck. They turn over one after the other, the rarest last. A press turns all of them.
class ShowNewCardsDialog : public Component {
    COMPONENT(ShowNewCardsDialog, Component)

public:
    Ref<Grid> grid;
    Asset<Template> cardTemplate;    // has a SlotCard, covered by an object "cover"
    Ref<Label> title;
    Ref<Object> close;    // the button that closes the dialog
    Ref<AudioSource> findSound, rareSound;

    void FillGrid(const List<CardProgress>& newCards);
    void OnNext();

protected:
    void update() override;

private:
    bool turnNext();

    List<Ref<SlotCard>> covered_;    // cards that are still covered, in the order in which they turn
    float nextTurn_ = 0;             // game time at which the next card turns
};

}
