#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A component that is moved by clips.
class Animated : public Component {
    COMPONENT(Animated, Component)

protected:
    // Poses the parts for this frame and collects the methods that clips call.
    virtual void animate(std::vector<Name>& calls) = 0;

private:
    friend void runAnimations();
};

// The frame's step between routines and World::runPosed(): poses all components, then runs the calls of all clips.
void runAnimations();

}
