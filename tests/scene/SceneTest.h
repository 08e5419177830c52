#pragma once

#include "engine/animation/animation.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

namespace tess {

// A world of its own for each test, and frames without a window.
class SceneTest : public testing::Test {
protected:
    SceneTest() { clock::reset(); }

    Object& object(std::string name, Object* parent = nullptr) {
        return world.place(std::make_unique<Object>(std::move(name)), parent);
    }

    void frame(double seconds = 0.02) {
        clock::beginFrame(seconds);
        world.runFirstFrames();
        for (int steps = clock::takeFixedSteps(); steps > 0; --steps) world.runFixedUpdates();
        world.runUpdates();
        world.runDelayedCalls();
        world.runRoutines();
        runAnimations();
        world.runPosed();
        world.runLateUpdates();
        world.removeDestroyed();
        world.runFrameEnd();
        world.switchScenes();
    }

    World world;
};

}
