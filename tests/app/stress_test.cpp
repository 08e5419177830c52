#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/DrawList.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

constexpr size_t mostObjects = 150;

// Components that the troublemakers add to each other's objects.
constexpr const char* parts[] = {"BoxCollider",     "SphereCollider", "CharacterController",
                                 "RigidBody",       "BodyJoint",      "Wheel",
                                 "NavigationAgent", "AudioSource",    "Light",
                                 "ParticleSystem",  "Trail",          "BlobShadow",
                                 "TextMesh",        "ClipPlayer",     "Animator",
                                 "Widget",          "Label",          "Sprite",
                                 "Panel",           "Grid",           "ScrollView",
                                 "Button",          "Toggle",         "TextInput",
                                 "Tooltip",         "KeyNavigation",  "TweenScale",
                                 "TweenAlpha",      "Appear",         "TouchController",
                                 "TouchZone",       "TouchStick",     "UiRoot",
                                 "UiCamera",        "CenterOnChild",  "BodyRenderer",
                                 "Ragdoll",         "AudioListener",  "Environment",
                                 "Slider",          "Hint",           "NavigationLink"};

Random chance(1);
int depth = 0;

// Does something at random to something in the world, whenever the engine calls it.
class Troublemaker : public Component {
    COMPONENT(Troublemaker, Component)

public:
    int updates = 0;    // in this frame

    void act() {
        if (depth > 3 || chance.whole(0, 4) > 0) return;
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
    void posed() override { act(); }
    void lateUpdate() override { act(); }
    void parentChanged() override { act(); }
    void disabled() override { act(); }
    void destroyed() override { act(); }
    void triggerEntered(Collider&) override { act(); }
    void triggerStayed(Collider&) override { act(); }
    void triggerLeft(Collider&) override { act(); }
    void collisionEntered(Collider&) override { act(); }
    void touched(Collider&) override { act(); }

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
    for (const char* event : {"OnHover", "OnPress", "OnClick", "OnDrag", "OnSelect"}) one.method(event, &Troublemaker::act);
}

Ref<Troublemaker> any() {
    auto all = world().all<Troublemaker>(true);
    return all.empty() ? Ref<Troublemaker>() : all[static_cast<size_t>(chance.whole(0, static_cast<int>(all.size())))];
}

void Troublemaker::meddle() {
    Ref<Troublemaker> other = any(), third = any();
    if (!other || !third) return;
    Object& object = other->object();
    Component& part =
        *object.components()[static_cast<size_t>(chance.whole(0, static_cast<int>(object.components().size())))];
    const bool isFull = world().objectCount() > mostObjects;
    switch (chance.whole(0, 24)) {
    case 0: return object.setActive(!object.isSwitchedOn());
    case 1:
    case 2: return part.setEnabled(!part.isEnabled());
    case 3: return destroy(object);
    case 4: return destroy(part);
    case 5: return world().removeNow(part);
    case 6: return object.setParent(&third->object());
    case 7: return object.setParent(nullptr);
    case 8: other->startRoutine(other->go()); return;
    case 9: return other->invoke("act", 0.01f);
    case 10: return world().broadcast(chance.whole(0, 2) ? "act" : "go");
    case 11: return object.sendDown("act");
    case 12: return object.sendUp("act");
    case 13: return object.parent() ? void() : world().keep(object);
    case 14: return world().unkeep(object);
    case 15: return object.renew();
    case 16: return object.transform().setPosition(chance.inSphere() * 3.f);
    case 17: return object.transform().setLocalScale(Vector3(1) + chance.inSphere() * 0.5f);
    case 18:
        if (Ref<Collider> collider = object.get<Collider>()) collider->setTrigger(!collider->isTrigger());
        return;
    case 19:
        if (!isFull) copy(object, third->object());
        return;
    case 20:
        if (!isFull) object.addChild("new").add<Troublemaker>();
        return;
    case 21:
        if (!isFull) world().place(std::make_unique<Object>("new")).add<Troublemaker>();
        return;
    default:
        if (object.components().size() < 8) object.add(*Type::find(parts[chance.whole(0, std::size(parts))]));
    }
}

class StressTest : public UiTest {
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

    // All that the game does in a frame.
    void frame() {
        clock::beginFrame(chance.between(0, 0.06f));
        input::feed::mouseMoved({chance.between(0, 1000), chance.between(0, 600)}, Vector2(0));
        input::feed::key(Key::Mouse0, chance.whole(0, 2));
        input::feed::beginFrame();
        ui::runEvents();
        world.runFirstFrames();
        for (int steps = clock::takeFixedSteps(); steps > 0; --steps) {
            world.runFixedUpdates();
            physics::step();
        }
        physics::showBetween(clock::partOfFixedStep());
        world.runUpdates();
        world.runDelayedCalls();
        world.runRoutines();
        runAnimations();
        world.runPosed();
        world.runLateUpdates();
        world.removeDestroyed();
        Panel::refreshAll();
        for (const Ref<Camera>& camera : world.all<Camera>()) {
            DrawList list(camera->view());
            camera->collect(list);
            list.sort();
        }
        world.runFrameEnd();
        world.switchScenes();
        world.removeDestroyed();
    }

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
        EXPECT_EQ(world.all<Component>(true).size(), components);
        for (const Ref<Troublemaker>& one : world.all<Troublemaker>(true)) EXPECT_LE(std::exchange(one->updates, 0), 1);
    }
};

}

TEST_F(StressTest, WhateverHandlersDoTheEngineStaysSound) {
    for (unsigned seed = 1; seed <= 20 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        chance.seed(seed);
        for (int i = 0; i < 60 && !HasFailure(); ++i) {
            if (i % 20 == 0) world.load("next");
            if (i % 20 == 10) world.add("more");
            frame();
            check();
        }
    }
}
