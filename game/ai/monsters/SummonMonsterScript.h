#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

// Creates one more monster beside this one when it appears, for all players.
class SummonMonsterScript : public Component {
    COMPONENT(SummonMonsterScript, Component)

public:
    List<Name> monstersName;     // templates, one of which is chosen at random
    float radiusToSummon = 3;    // metres

protected:
    void start() override;
};

}
