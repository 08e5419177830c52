#include "SceneTest.h"

#include <stdexcept>

using namespace tess;

namespace {

std::string journal;    // what the handlers of a test have written down

// Writes down its handlers by its object's name.
class Witness : public Component {
    COMPONENT(Witness, Component)

public:
    int value = 0;
    Ref<Object> partner;
    bool throws = false, wakesPartner = false, makesTrouble = false;

    void Note(const std::string& text) { journal += object().name() + ":" + text + " "; }
    void Add(int amount) { value += amount; }
    void Tick() { ++value; }
    void Plain() { journal += object().name() + ":plain "; }
    void Take(Value what) { journal += std::string(what.kindName()) + " "; }
    void DestroyPartner() {
        Plain();
        if (partner) {
            world().removeNow(*partner->get<Witness>());
            destroy(*partner);
        }
        world().place(std::make_unique<Object>("late")).add<Witness>();
    }
    // Does all that handlers may try while their own tree is removed.
    void MakeTrouble() {
        Object& own = object();
        own.add<Witness>();
        own.addChild("child").add<Witness>();
        world().place(std::make_unique<Object>("debris")).add<Witness>();
        partner->setParent(&own);
        own.child(0).setParent(nullptr);
        startRoutine(Count());
    }
    Routine Count() {
        for (;; ++value) co_await nextFrame();
    }

protected:
    void created() override { write("created"); }
    void enabled() override { write("enabled"); }
    void start() override {
        write("start");
        journal += std::to_string(value) + " ";
    }
    void update() override {
        if (throws) throw std::runtime_error("on purpose");
        ++value;
    }
    void disabled() override {
        write("disabled");
        if (!wakesPartner) return;
        partner->setActive(false);
        partner->setActive(true);
    }
    void destroyed() override {
        write("destroyed");
        if (makesTrouble) MakeTrouble();
    }

private:
    void write(const char* handler) { journal += object().name() + "." + handler + " "; }
};

void Witness::describe(Describe<Witness>& witness) {
    witness.field("value", &Witness::value)
        .field("partner", &Witness::partner)
        .method("Note", &Witness::Note)
        .method("Add", &Witness::Add)
        .method("Tick", &Witness::Tick)
        .method("Plain", &Witness::Plain)
        .method("Take", &Witness::Take)
        .method("DestroyPartner", &Witness::DestroyPartner)
        .method("Count", &Witness::Count);
}

class WorldTest : public SceneTest {
protected:
    WorldTest() { journal.clear(); }
    Witness& witness(std::string name, Object* parent = nullptr) { return object(std::move(name), parent).add<Witness>(); }
};

}

TEST_F(WorldTest, ACopyLivesOnReturnAndStartsLater) {
    auto root = std::make_unique<Object>("gun");
    root->add<Witness>();
    root->addChild("barrel").add<Witness>().partner = *root;
    auto gun = make<Template>(std::move(root));

    Object& made = copy(gun, {1, 2, 3});
    EXPECT_EQ(journal, "gun(copy).created gun(copy).enabled barrel.created barrel.enabled ");
    EXPECT_EQ(made.child(0).get<Witness>()->partner, made) << "handles within the template point into the copy";
    made.get<Witness>()->value = 7;
    journal.clear();
    frame();
    EXPECT_EQ(journal, "gun(copy).start 7 barrel.start 0 ");
}

TEST_F(WorldTest, ScenesLoadedInOneStepAreCreatedBeforeAnyOfThemStarts) {
    world.setSceneSource([](const std::string& name) {
        if (name == "missing") throw std::runtime_error("no such file");
        std::vector<std::unique_ptr<Object>> objects;
        objects.push_back(std::make_unique<Object>(name));
        objects.back()->add<Witness>();
        return objects;
    });
    witness("old");
    world.keep(witness("kept").object());
    world.load("ignored");
    world.load("map");
    world.add("hud");
    journal.clear();
    frame();
    EXPECT_EQ(journal,
              "old.start 0 kept.start 0 old.disabled old.destroyed map.created map.enabled hud.created hud.enabled ");
    EXPECT_EQ(world.activeScene(), "map");
    journal.clear();
    frame();
    EXPECT_EQ(journal, "map.start 0 hud.start 0 ");
    world.load("missing");
    frame();
    EXPECT_EQ(world.activeScene(), "map") << "a scene that can't be read changes nothing";
}

TEST_F(WorldTest, ADestroyedObjectIsThereUntilTheFrameEnds) {
    Ref<Witness> target = witness("a");
    target->object().setTag("Player");
    destroy(target->owner());
    destroy(target->owner());
    EXPECT_TRUE(target && target->object().isActive() && target->object().markedForRemoval());
    EXPECT_EQ(world.tagged("Player").size(), 1u);
    EXPECT_TRUE(target->object().send("Add", 3));
    EXPECT_EQ(target->value, 3);
    frame();
    EXPECT_FALSE(target);
    EXPECT_TRUE(world.tagged("Player").empty() && world.all<Witness>().empty());
    EXPECT_THROW(target->value = 1, std::logic_error);
}

TEST_F(WorldTest, NothingWakesAgainWhileItsTreeGoes) {
    Object& top = object("top");
    Witness& first = object("first", &top).add<Witness>();
    Witness& second = object("second", &top).add<Witness>();
    second.partner = first.object();
    second.wakesPartner = true;
    frame();
    journal.clear();
    destroy(top);
    frame();
    frame();
    EXPECT_EQ(journal, "first.disabled second.disabled first.destroyed second.destroyed ");
}

TEST_F(WorldTest, WhatHandlersPutIntoATreeThatGoesGoesWithIt) {
    for (bool sceneChanges : {false, true}) {
        Witness& top = witness("top");
        object("part", &top.object()).add<Witness>();
        top.makesTrouble = true;
        top.partner = witness("visitor").object();
        frame();
        if (sceneChanges) {
            world.setSceneSource([](const std::string&) { return std::vector<std::unique_ptr<Object>>(); });
            world.load("next");
        } else {
            destroy(top.object());
        }
        frame();
        journal.clear();
        frame();
        frame();
        std::vector<Ref<Witness>> left = world.all<Witness>(true);
        EXPECT_EQ(left.size(), sceneChanges ? 0u : 1u) << "the debris beside the tree stays as long as the scene";
        EXPECT_EQ(journal, sceneChanges ? "" : "debris.start 0 ");
    }
}

TEST_F(WorldTest, AnInactiveObjectGetsDelayedCallsButNoMessagesAndFrames) {
    Witness& sleeper = witness("a");
    frame();
    sleeper.object().setActive(false);
    sleeper.value = 0;
    sleeper.invoke("Add", 0.01f, 5);
    sleeper.object().send("Add", 100);
    world.broadcast("Add", 100);
    frame();
    EXPECT_EQ(sleeper.value, 5);
}

TEST_F(WorldTest, ABroadcastReachesEachOldLivingObjectOnce) {
    Witness& first = witness("first");
    first.object().add<Witness>();
    Witness& second = witness("second");
    witness("third");
    first.partner = second.object();
    journal.clear();
    world.broadcast("DestroyPartner");
    // Both components of the first get it; the second has lost its component; those made meanwhile get nothing.
    EXPECT_EQ(journal, "first:plain second.disabled second.destroyed late.created late.enabled first:plain late.created "
                       "late.enabled third:plain late.created late.enabled ");
}

TEST_F(WorldTest, AnArrayOfOneElementArrivesAsThatElement) {
    witness("a");
    journal.clear();
    world.broadcast("Take", std::vector<Value>{1.5f});
    world.broadcast("Take", std::vector<Value>{1, 2});
    world.broadcast("Take", std::vector<Value>{});
    EXPECT_EQ(journal, "float list list ");
}

TEST_F(WorldTest, AMessageOfTheWrongKindIsSkippedAndAnyFitsAMethodWithoutParameters) {
    Witness& target = witness("a");
    target.send("Add", "text");
    EXPECT_EQ(target.value, 0);
    journal.clear();
    target.send("Plain", 12);
    EXPECT_EQ(journal, "a:plain ");
}

TEST_F(WorldTest, MessagesGoUpAndDown) {
    Witness& top = witness("top");
    Witness& middle = witness("middle", &top.object());
    witness("bottom", &middle.object()).object().setActive(false);
    journal.clear();
    middle.object().sendUp("Note", "up");
    top.object().sendDown("Note", "down");
    EXPECT_EQ(journal, "middle:up top:up top:down middle:down ");
}

TEST_F(WorldTest, ARoutineRunsToItsFirstWaitAndEndsWhenItsObjectIsSwitchedOff) {
    Witness& counter = witness("a");
    counter.setEnabled(false);
    Routine routine = counter.startRoutine(counter.Count());
    frame();
    frame();
    EXPECT_EQ(counter.value, 2) << "goes on while only the component is disabled";
    counter.object().setActive(false);
    EXPECT_TRUE(routine.finished());
    counter.object().setActive(true);
    frame();
    EXPECT_EQ(counter.value, 2) << "and for good";
    counter.send("Count");    // a routine called by name starts
    frame();
    EXPECT_EQ(counter.value, 3);
}

TEST_F(WorldTest, ARoutineMayStopItselfBeforeItsFirstWait) {
    Witness& owner = witness("a");
    auto hide = [](Witness& owner) -> Routine {
        owner.object().setActive(false);
        co_await nextFrame();
        owner.value = 7;
    };
    auto stop = [](Witness& owner) -> Routine {
        owner.stopRoutines();
        co_await nextFrame();
        owner.value = 7;
    };
    owner.setEnabled(false);
    EXPECT_TRUE(owner.startRoutine(hide(owner)).finished());
    owner.object().setActive(true);
    EXPECT_TRUE(owner.startRoutine(stop(owner)).finished());
    frame();
    frame();
    EXPECT_EQ(owner.value, 0);
}

TEST_F(WorldTest, RoutinesWaitForTimeForTheFrameEndAndForEachOther) {
    Witness& owner = witness("a");
    std::string seen;
    auto inner = [](std::string& seen) -> Routine {
        co_await seconds(0.05f);
        seen += "inner ";
        throw std::runtime_error("on purpose");
    };
    auto outer = [](std::string& seen, Routine inner) -> Routine {
        co_await frameEnd();
        seen += "end ";
        co_await inner;
        seen += "outer ";
    };
    owner.startRoutine(outer(seen, inner(seen)));
    EXPECT_EQ(seen, "");
    frame();
    EXPECT_EQ(seen, "end ");
    frame();
    frame();
    EXPECT_EQ(seen, "end ");
    frame();
    EXPECT_EQ(seen, "end inner outer ");
}

TEST_F(WorldTest, AHandSteppedRoutineMayReplaceTheVariableThatHoldsIt) {
    Routine current;
    int steps = 0;
    auto second = [](int& steps) -> Routine {
        steps += 10;
        co_return;
    };
    auto first = [](Routine& current, int& steps, Routine next) -> Routine {
        ++steps;
        co_await seconds(5);
        current = next;
        ++steps;
    };
    current = first(current, steps, second(steps));
    EXPECT_EQ(steps, 0);
    current.step();
    EXPECT_EQ(current.wait().seconds, 5);
    current.step();
    EXPECT_EQ(steps, 2);
    current.step();
    current.step();
    EXPECT_EQ(steps, 12);
    EXPECT_TRUE(current.finished());
}

TEST_F(WorldTest, APooledCopyIsCreatedAndStartedAgainOncePerReuse) {
    Witness& pooled = witness("a");
    frame();
    pooled.object().setActive(false);
    journal.clear();
    pooled.object().setActive(true);
    pooled.object().renew();
    frame();
    frame();
    EXPECT_EQ(journal, "a.enabled a.created a.start 1 ");
}

TEST_F(WorldTest, AnExceptionEndsOnlyItsOwnHandler) {
    witness("a").throws = true;
    Witness& next = witness("b");
    frame();
    EXPECT_EQ(next.value, 1);
}

TEST_F(WorldTest, RepeatedCallsKeepTheirRateAndCanBeCancelled) {
    Witness& target = witness("a");
    target.setEnabled(false);
    target.invokeRepeating("Tick", 0.01f, 0.01f);
    target.invoke("Plain", 10);
    EXPECT_EQ(target.value, 0);
    frame(0.055);
    EXPECT_EQ(target.value, 5) << "also when a frame is longer than the period";
    target.cancel("Tick");
    EXPECT_FALSE(target.isInvoking("Tick"));
    EXPECT_TRUE(target.isInvoking("Plain"));
}

TEST_F(WorldTest, ReparentingKeepsTheWorldPose) {
    Object& parent = object("parent");
    parent.transform().setLocalPosition({10, 0, 0});
    parent.transform().setLocalAngles({0, 90, 0});
    Object& child = object("child");
    child.transform().setPosition({0, 1, 0});
    child.setParent(&parent);
    EXPECT_LT(glm::length(child.transform().position() - Vector3(0, 1, 0)), 1e-4f);
    EXPECT_THROW(parent.setParent(&child), std::invalid_argument);
    child.setParent(&parent, Reparent::resetPose);
    EXPECT_EQ(child.transform().position(), Vector3(10, 0, 0));
    parent.transform().setPosition({0, 5, 0});
    EXPECT_EQ(child.transform().position(), Vector3(0, 5, 0));
}
