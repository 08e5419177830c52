#pragma once

#include "engine/scene/Component.h"
#include "game/weapons/Controls.h"

namespace tess {

// Decides for the avatar on the same object: the local player or a bot. Only the client that runs the avatar has its mind.
// Controls hold the decisions of a frame; for all others (a reload, another weapon) a mind calls the avatar's methods.
class Mind : public Component {
    COMPONENT(Mind, Component)

public:
    static Ref<Mind> ofBots(Object& avatar);    // adds the mind of a bot; game/ai provides it

    virtual void think(Controls&) {}    // fills in the empty record, before the avatar moves
};

}
