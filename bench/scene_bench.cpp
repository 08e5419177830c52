#include "bench/Bench.h"
#include "engine/assets/TextFile.h"
#include "engine/scene/World.h"

using namespace tess;
using namespace tess::bench;

namespace {

// Stands for game code that costs nothing, so that only the engine's own work is measured.
class Listener : public Component {
    COMPONENT(Listener, Component)

public:
    int heard = 0;
    Vector3 place{0};
    void Hear() { ++heard; }
    virtual void hear() { ++heard; }
};
void Listener::describe(Describe<Listener>& listener) {
    listener.field("heard", &Listener::heard).field("place", &Listener::place).method("Hear", &Listener::Hear);
}

class Busy : public Listener {
    COMPONENT(Busy, Listener)

public:
    void hear() override { heard += 2; }

protected:
    void update() override { ++heard; }
};
void Busy::describe(Describe<Busy>&) {}

void wholeFrame(World& world) {
    clock::beginFrame(1 / 60.0);
    world.runFirstFrames();
    for (int steps = clock::takeFixedSteps(); steps > 0; --steps) world.runFixedUpdates();
    world.runUpdates();
    world.runDelayedCalls();
    world.runRoutines();
    world.runPosed();
    world.runLateUpdates();
    world.removeDestroyed();
    world.runFrameEnd();
    world.switchScenes();
}

const Bench frame("frame of 10,000 objects, 1,000 with a frame handler", [] {
    World world;
    for (int i = 0; i < 10'000; ++i) {
        Object& object = world.place(std::make_unique<Object>("object"));
        object.add(i % 10 ? Listener::staticType() : Busy::staticType());
    }
    wholeFrame(world);
    constexpr int frames = 100;
    double time = medianMilliseconds([&] {
        for (int i = 0; i < frames; ++i) wholeFrame(world);
    });
    return Row{time / frames, "ms", 0.1};
});

struct NoFiles final : FileSurroundings {
    Asset<Resource> asset(const std::string& path, const Type&) override { throw std::invalid_argument(path); }
    void problem(const Problem& problem) override { throw std::invalid_argument(problem.message()); }
};

const Bench load("load a scene of 5,000 objects", [] {
    std::string xml = "<scene>";
    for (int i = 0; i < 1000; ++i) {
        std::string name = "house" + std::to_string(i);
        xml += "<object name=\"" + name + "\" tag=\"Decor\" layer=\"8\" position=\"" + std::to_string(i) +
               " 0 5.5\" rotation=\"0 90 0\">";
        for (int part = 0; part < 4; ++part)
            xml += "<object name=\"part\" position=\"0 1.5 0\"><Listener heard=\"3\" place=\"1 2 3\"/></object>";
        xml += "</object>";
    }
    xml += "</scene>";
    World world;
    NoFiles files;
    world.setSceneSource([&](const std::string&) { return readScene(xml, "bench", files); });
    double time = medianMilliseconds(
        [&] { world.switchScenes(); },
        [&] {
            world.load("empty");
            world.setSceneSource([](const std::string&) { return std::vector<std::unique_ptr<Object>>(); });
            world.switchScenes();
            world.setSceneSource([&](const std::string&) { return readScene(xml, "bench", files); });
            world.load("houses");
        });
    return Row{time, "ms", 25};
});

const Bench message("message to one object", [] {
    World world;
    Object& object = world.place(std::make_unique<Object>("object"));
    Listener* listener = &object.add<Busy>();
    constexpr int times = 1'000'000;
    static const Name hear = "Hear";
    double message = medianMilliseconds([&] {
        for (int i = 0; i < times; ++i) object.send(hear);
    });
    double call = medianMilliseconds([&] {
        for (int i = 0; i < times; ++i) {
            use(listener);    // the compiler may not know which class it is
            listener->hear();
        }
    });
    return Row{message * 1e6 / times, "ns", call * 1e6 / times, 10};
});

}
