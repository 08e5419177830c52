#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The number of a thing to choose: of a tab, a kind of game.
class IndexItem : public Component {
    COMPONENT(IndexItem, Component)

public:
    int index = 0;
};

}
