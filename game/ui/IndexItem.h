#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The number that a choice stands for, such as a tab or a game type.
class IndexItem : public Component {
    COMPONENT(IndexItem, Component)

public:
    int index = 0;
};

}
