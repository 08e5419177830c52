#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"
#include "game/ui/PagePanel.h"

namespace tess {

// Turns the pages of a list by itself, and shows a dot for each of them.
class UIRotator : public Component {
    COMPONENT(UIRotator, Component)

public:
    Ref<PagePanel> page;
    float delay = 4;    // seconds between two turns; 0: the player turns them
    Ref<Grid> dots;
    List<Ref<Sprite>> _sdots;    // as many as there may be pages

    void UpdateButtons();
    void rotate();
    void Stop();    // seconds of rest after the player has dragged

protected:
    void enabled() override;
    void start() override { UpdateButtons(); }
    void update() override;

private:
    float _nextDrag = 0;    // on the clock of gameTime()
};

}
