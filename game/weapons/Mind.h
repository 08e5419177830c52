#pragma once

#include "engine/scene/Component.h"
#include "game/weapons/Controls.h"

namespace tess {

// Plays the avatar on whose object it is, on the client that runs that avatar: the local player or a bot. What is no matter
// of a frame (another weapon, a reload, a door) it does through the avatar's own methods.
class Mind : public Component {
    COMPONENT(Mind, Component)

public:
    static Ref<Mind> ofBots(Object& avatar);    // a new one on that object; game/ai provides it

    virtual void think(Controls&) {}    // before the avatar moves; the record is empty then
};

}
