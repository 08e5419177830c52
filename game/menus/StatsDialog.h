#pragma once

#include "engine/ui/Label.h"

namespace tess {

// What the player has done in all his battles.
class StatsDialog : public Component {
    COMPONENT(StatsDialog, Component)

public:
    Ref<Label> name, lvl, kills, dead, prc;
    void OnShow();

protected:
    void enabled() override { OnShow(); }
};

}
