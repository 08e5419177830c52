#pragma once

#include "engine/scene/Component.h"

namespace tess {

// What moves by clips.
class Animated : public Component {
    COMPONENT(Animated, Component)

protected:
    // Takes the parts to where they are in this frame, and notes the methods that clips call.
    virtual void animate(std::vector<Name>& calls) = 0;

private:
    friend void runAnimations();
};

// The frame's step between routines and World::runPosed(): first all poses, then the calls of all clips.
void runAnimations();

}
