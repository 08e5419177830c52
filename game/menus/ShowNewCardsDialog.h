#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "game/menus/SlotCard.h"

namespace tess {

// The cards of a deck lie face down and turn over one after the other, the rarest last. A press turns them all.
class ShowNewCardsDialog : public Component {
    COMPONENT(ShowNewCardsDialog, Component)

public:
    Ref<Grid> grid;
    Asset<Template> cardTemplate;    // with a SlotCard, and a "cover" over it
    Ref<Label> title;
    Ref<Object> close;    // the button
    Ref<AudioSource> findSound, rareSound;

    void FillGrid(const List<CardProgress>& newCards);
    void OnNext();

protected:
    void update() override;

private:
    bool turnNext();

    List<Ref<SlotCard>> covered_;    // in the order in which they turn
    float nextTurn_ = 0;             // on the game clock
};

}
