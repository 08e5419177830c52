#pragma once

#include "engine/scene/Component.h"

namespace tess {

class DressScript;

// The place behind the screens between two rounds, where one player stands.
class BestPlayerRoom : public Component {
    COMPONENT(BestPlayerRoom, Component)

public:
    Ref<Object> stand;
    static void show(const std::string& look, bool cheers);    // a look as DressScript reads it
    static void clear();                                       // none until the best player is known

private:
    void dress(const std::string& look, bool cheers);
    Ref<Object> figure_;
};

}
