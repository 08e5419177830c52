#pragma once

#include "engine/scene/Component.h"
#include "game/world/TessStream.h"

namespace tess {

// A map object of which map files keep a record.
class GameMapItem : public Component {
    COMPONENT(GameMapItem, Component)

public:
    virtual void SaveMap(TessStream&) const {}
    virtual void LoadMap(TessStream&) {}    // once, when it stands in its place
};

}
