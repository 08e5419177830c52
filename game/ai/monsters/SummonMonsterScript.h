#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

// Calls one monster to itself when it appears, for all players.
class SummonMonsterScript : public Component {
    COMPONENT(SummonMonsterScript, Component)

public:
    List<Name> monstersName;    // templates, of which one is chosen by lot
    float radiusToSummon = 3;          // metres

protected:
    void start() override;
};

}
