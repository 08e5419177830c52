#pragma once

#include "engine/scene/Component.h"

namespace tess {

class DressScript;

// The room behind the screens between two rounds, with the figure of one player.
class BestPlayerRoom : public Component {
    COMPONENT(BestPlayerRoom, Component)

public:
    Ref<Object> stand;
    static void show(const std::string& look, bool cheers);    // a look as DressScript reads it
    static void clear();                                       // leaves the room empty until the best player is known

private:
    void dress(const std::string& look, bool cheers);
    Ref<Object> figure_;
};

}
