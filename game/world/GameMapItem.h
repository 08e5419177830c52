#pragma once

#include "engine/scene/Component.h"
#include "game/world/TessStream.h"

namespace tess {

// Base of the objects that have a record in map files.
class GameMapItem : public Component {
    COMPONENT(GameMapItem, Component)

public:
    virtual void SaveMap(TessStream&) const {}
    virtual void LoadMap(TessStream&) {}    // called once, after the object has been placed
};

}
