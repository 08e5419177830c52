#pragma once

#include "engine/ui/Label.h"
#include "game/ui/Rank.h"

namespace tess {

// Shows the results of all battles of the player.
class StatsDialog : public Component {
    COMPONENT(StatsDialog, Component)

public:
    Ref<Label> name, lvl, kills, dead, prc;
    Ref<Rank> rank;
    void OnShow();

protected:
    void enabled() override { OnShow(); }
};

}
