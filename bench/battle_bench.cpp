#include "bench/Bench.h"
#include "bench/Fight.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"
#include "game/core/packs.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

// A player alone in a battle, who runs in wide turns and turns away from walls.
class Runner {
public:
    explicit Runner(const std::string& map)
        : app(offscreenGame()), mapBundle_(Bundle::open(offscreenGame().content + "/" + map + ".bundle")) {
        addRoot(GameType::shooter).add<AssetBundle5>().playerModel = findAsset<Template>("avatar/Player");
        addNetworkTemplate(findAsset<Template>("network/NetworkObject"));
        realtime().templates = findNetworkTemplate;
        realtime().setOfflineMode(true);
        realtime().createRoom("bench", {});
        world().load("Yard");
        world().add("HUDMob");
        for (int i = 0; i < 60; ++i) app.frame(frameSeconds);
        input::feed::key(Key::W, true);
    }

    // Milliseconds of each frame.
    std::vector<double> run(float seconds) {
        std::vector<double> times;
        for (float now = 0; now < seconds; now += frameSeconds) {
            Ref<PlayerScript> avatar = Tess::BCS->ps;
            const Vector3 place = avatar->transform().position();
            const bool isStuck = glm::distance(place, std::exchange(place_, place)) < 0.04f;
            input::feed::mouseMoved({640, 360}, {isStuck ? 12 : 1.2f, 0});
            input::feed::key(Key::Space, std::fmod(now, 1) < 0.1f);
            auto start = std::chrono::steady_clock::now();
            app.frame(frameSeconds);
            glFinish();
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        return times;
    }

    App app;

private:
    static constexpr float frameSeconds = 1 / 60.f;
    Asset<Bundle> mapBundle_;
    Vector3 place_{0};
};

const Bench yard("a frame in Yard", [] {
    setLogEcho(LogEcho::problems);
    Runner runner("yard");
    setQualityLevel(0);
    std::vector<double> times = runner.run(20);
    Bytes picture = captureScreen();
    std::ofstream("build/bench-battle.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    std::nth_element(times.begin(), times.begin() + static_cast<long>(times.size() / 2), times.end());
    return Row{times[times.size() / 2], "ms", 16};
});

}
