#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"
#include "game/ui/PagePanel.h"

namespace tess {

// Turns the pages of a list automatically, and shows a dot for each page.
class UIRotator : public Component {
    COMPONENT(UIRotator, Component)

public:
    Ref<PagePanel> page;
    float delay = 4;    // seconds between two pages; 0: only the player turns them
    Ref<Grid> dots;
    List<Ref<Sprite>> _sdots;    // one for each possible page

    void UpdateButtons();
    void rotate();
    void Stop();    // pauses for some seconds after the player has dragged the list

protected:
    void enabled() override;
    void start() override { UpdateButtons(); }
    void update() override;

private:
    float _nextDrag = 0;    // game time of the next turn
};

}
