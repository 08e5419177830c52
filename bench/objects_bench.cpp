#include "bench/Bench.h"
#include "engine/animation/animation.h"
#include "engine/assets/Bundle.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"

#include <filesystem>

using namespace tess;
using namespace tess::bench;

namespace {

void moveOn(World& world) {
    clock::beginFrame(1 / 60.0);
    world.runFirstFrames();
    for (int steps = clock::takeFixedSteps(); steps > 0; --steps) {
        world.runFixedUpdates();
        physics::step();
    }
    world.runUpdates();
    world.runDelayedCalls();
    world.runRoutines();
    runAnimations();
    world.runLateUpdates();
    world.removeDestroyed();
}

// Half of them are doors, and all of those swing or roll the whole time.
const Bench objects("frame of a map with 100 doors, lifts and zones in motion", [] {
    const std::string content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/";
    auto base = Bundle::open(content + "base.bundle");
    const Bytes names = base->read("layers.txt");
    readLayerNames(ByteView(names).text());
    World world;
    constexpr const char* kinds[] = {"items/double_door", "items/rolling_door", "items/elevator", "items/gas_zone"};
    std::vector<Ref<Object>> doors, areas;
    for (int i = 0; i < 100; ++i) {
        Object& made = copy(findAsset<Template>(kinds[i % 4]), Vector3(i % 10 * 8, 0, i / 10 * 8));
        if (i % 4 == 0) doors.push_back(made);
        if (i % 4 == 1) areas.push_back(made);
    }
    int state = 0;
    constexpr int frames = 60;
    const double time = medianMilliseconds([&] {
        state = 1 - state;
        for (const Ref<Object>& door : doors) door->send("ChangeItemState", state);
        for (const Ref<Object>& area : areas) area->send("UpdateParameters", state);
        for (int i = 0; i < frames; ++i) moveOn(world);
    });
    return Row{time / frames, "ms", 1};
});

}
