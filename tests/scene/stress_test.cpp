#include "SceneTest.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"

using namespace tess;

namespace {

constexpr size_t mostObjects = 150;

Random chance(1);
int depth = 0;

// Does something at random to something in the world, whenever the engine calls it.
class Troublemaker : public Component {
    COMPONENT(Troublemaker, Component)

public:
    int updates = 0;    // in this frame

    void act() {
        if (depth > 3 || chance.whole(0, 3) > 0) return;
        ++depth;
        try {
            meddle();
        } catch (...) {
            --depth;
            throw;
        }
        --depth;
    }

protected:
    void created() override { act(); }
    void enabled() override { act(); }
    void start() override { act(); }
    void sceneLoaded() override { act(); }
    void fixedUpdate() override { act(); }
    void update() override {
        ++updates;
        act();
    }
    void lateUpdate() override { act(); }
    void parentChanged() override { act(); }
    void disabled() override { act(); }
    void destroyed() override { act(); }

private:
    Routine go() {
        for (int i = 0; i < 5; ++i) {
            act();
            co_await (i % 2 ? nextFrame() : frameEnd());
        }
    }
    void meddle();
};

void Troublemaker::describe(Describe<Troublemaker>& one) {
    one.method("act", &Troublemaker::act).method("go", &Troublemaker::go);
}

Ref<Troublemaker> any() {
    auto all = world().all<Troublemaker>(true);
    return all.empty() ? Ref<Troublemaker>() : all[static_cast<size_t>(chance.whole(0, static_cast<int>(all.size())))];
}

void Troublemaker::meddle() {
    Ref<Troublemaker> other = any(), third = any();
    if (!other || !third) return;
    Object& object = other->object();
    const bool isFull = world().objectCount() > mostObjects;
    switch (chance.whole(0, 18)) {
    case 0: return object.setActive(!object.isSwitchedOn());
    case 1: return other->setEnabled(!other->isEnabled());
    case 2: return destroy(object);
    case 3: return destroy(*other);
    case 4: return world().removeNow(*other);
    case 5: return object.setParent(&third->object());
    case 6: return object.setParent(nullptr);
    case 7: other->startRoutine(other->go()); return;
    case 8: return other->invoke("act", 0.01f);
    case 9: return world().broadcast(chance.whole(0, 2) ? "act" : "go");
    case 10: return object.sendDown("act");
    case 11: return object.sendUp("act");
    case 12: return object.parent() ? void() : world().keep(object);
    case 13: return world().unkeep(object);
    case 14: return object.renew();
    case 15:
        if (!isFull) copy(object, third->object());
        return;
    case 16:
        if (!isFull) object.addChild("new").add<Troublemaker>();
        return;
    default:
        if (!isFull) world().place(std::make_unique<Object>("new")).add<Troublemaker>();
    }
}

class StressTest : public SceneTest {
protected:
    StressTest() {
        setLogEcho(LogEcho::nothing);
        world.setSceneSource([](const std::string&) {
            std::vector<std::unique_ptr<Object>> objects;
            for (int i = 0; i < 10; ++i) {
                objects.push_back(std::make_unique<Object>("top"));
                objects.back()->add<Troublemaker>();
                objects.back()->addChild("part").add<Troublemaker>();
            }
            return objects;
        });
    }
    ~StressTest() override { setLogEcho(LogEcho::everything); }

    void check() {
        size_t objects = 0, components = 0;
        auto count = [&](Object& top) {
            top.visit([&](Object& object) {
                ++objects;
                for (Component* component : object.components()) {
                    ++components;
                    EXPECT_EQ(component->isLive(), component->isEnabled() && object.isActive()) << component->path();
                }
                return true;
            });
        };
        for (const Ref<Object>& kept : world.keptObjects()) count(*kept);
        for (const auto& scene : world.scenes()) {
            for (Object* object : scene->objects()) count(*object);
        }
        EXPECT_EQ(world.objectCount(), objects);
        EXPECT_EQ(world.all<Troublemaker>(true).size(), components);
        for (const Ref<Troublemaker>& one : world.all<Troublemaker>(true)) EXPECT_LE(std::exchange(one->updates, 0), 1);
    }
};

}

TEST_F(StressTest, WhateverHandlersDoTheWorldStaysSound) {
    for (unsigned seed = 1; seed <= 20 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        chance.seed(seed);
        for (int i = 0; i < 60 && !HasFailure(); ++i) {
            if (i % 20 == 0) world.load("next");
            if (i % 20 == 10) world.add("more");
            frame();
            world.removeDestroyed();
            check();
        }
    }
}
