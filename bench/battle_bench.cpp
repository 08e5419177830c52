#include "bench/Bench.h"
#include "bench/Game.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"
#include "game/core/packs.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include <unistd.h>

using namespace tess;
using namespace tess::bench;

namespace {

// A player alone in a battle, who runs in wide turns and turns away from walls.
class Runner {
public:
    explicit Runner(const std::string& map)
        : app(offscreenGame()), mapBundle_(Bundle::open(offscreenGame().content + "/" + map + ".bundle")) {
        Object& root = world().place(std::make_unique<Object>("Root"));
        root.add<ObjectsHolderScript>().tempMap = make<TempMap>();
        Tess::OH->tempMap->GameType = GameType::shooter;
        root.add<AssetBundle5>().playerModel = findAsset<Template>("avatar/Player");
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

// A server of this run, which a player already knows.
class Front {
public:
    Front() {
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
        start("tessora-server --port " + port_ + " --data " + folder_ + "/server --end-after 3 >" + folder_ +
              "/server.log 2>&1 &");
        std::this_thread::sleep_for(std::chrono::seconds(1));
        play("until guest:object.active true 10\nclick guest\n");
    }
    ~Front() { std::filesystem::remove_all(folder_); }

    // Seconds from the start of the program until the avatar can walk in an offline room.
    double play(const std::string& first = "") {
        std::ofstream(folder_ + "/commands") << first
                                             << "until home:object.active true 20\n"
                                                "wait 0.3\n"
                                                "call UI QuickPlayType 2 1 true\n"
                                                "until Battle:BattleControllerScript.currentNumPlayers 1 20\n"
                                                "quit\n";
        auto begin = std::chrono::steady_clock::now();
        start("tessora --offscreen --drive --scene Entry --settings " + folder_ + "/player --server http://127.0.0.1:" +
              port_ + " <" + folder_ + "/commands >" + folder_ + "/answers 2>/dev/null");
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }

private:
    static void start(const std::string& program) {
        const std::string here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        if (std::system((here + "/" + program).c_str()) != 0) throw std::runtime_error("can't run " + program);
    }
    const std::string port_ = std::to_string(20'000 + getpid() % 20'000);
    const std::string folder_ = (std::filesystem::temp_directory_path() / ("tessora-bench-" + port_)).string();
};

const Bench walking("from the start to walking alone", [] {
    Front front;
    return Row{median([&] { return front.play(); }), "s", 2};
});

}
