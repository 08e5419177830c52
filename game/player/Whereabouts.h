#pragma once

#include "engine/scene/Component.h"
#include "game/referee/Way.h"

namespace tess {

// Where a vehicle or a monster was in the last seconds. On a bad line, shots hit it where their shooter has seen it. Avatars have
// Conduct for that.
class Whereabouts : public Component {
    COMPONENT(Whereabouts, Component)

public:
    Way way;

protected:
    void update() override;
};

}
