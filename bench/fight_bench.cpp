#include "bench/Bench.h"
#include "bench/Fight.h"
#include "bench/Recording.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/DamageMessage.h"
#include "game/weapons/NetGrenadeScript.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include <unistd.h>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr float frameSeconds = 1 / 60.f;

// Twelve avatars in Yard who run in a circle on the street and fire all the time: the own one and eleven copies, who do what
// those of real games did.
class Crowd {
public:
    Crowd() : fight_([this](const RelayAddress&) { return play(recording_, gameTime); }) {
        Tess::BCS->ps->ChangeWeapon(4, -1);
        for (int i = 0; i < 60; ++i) fight_.app.frame(frameSeconds);
        input::feed::key(Key::Mouse0, true);
    }

    // Milliseconds of each frame, the shortest first.
    std::vector<double> run(float seconds, bool draws, const std::function<void(float)>& beforeFrame = {}) {
        Tess::BCS->ps->Teleport(Fight::ownPlace);
        std::vector<double> times;
        const float begin = now_;
        for (float end = now_ + seconds; now_ < end; now_ += frameSeconds) {
            Tess::BCS->ps->rotationX = 90 + 20 * std::sin(now_);
            if (!draws) {
                for (const Ref<Camera>& camera : world().all<Camera>()) camera->setEnabled(false);
            }
            auto start = std::chrono::steady_clock::now();
            if (beforeFrame) beforeFrame(now_ - begin);
            fight_.app.frame(frameSeconds);
            if (draws) glFinish();
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        if (Tess::BCS->playersInfo.size() != Fight::players) logError("the recording lost a player");
        std::ranges::sort(times);
        return times;
    }

private:
    const Recording recording_ = Recording::read(fightFile());
    Fight fight_;
    float now_ = 0;
};

double middle(const std::vector<double>& sorted) { return sorted[sorted.size() / 2]; }

const Bench drawn("twelve avatars fire in Yard, with drawing", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Crowd crowd;
    crowd.run(10, true);
    const size_t objects = world().objectCount();
    const double frame = middle(crowd.run(10, true));
    if (world().objectCount() > objects * 11 / 10) logError("objects are made for each shot");
    Bytes picture = captureScreen();
    std::ofstream("build/bench-fight.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    return Row{frame, "ms", 8.5};
});

const Bench lowest("twelve avatars fire in Yard at the lowest quality, against the middle one", [] {
    setLogEcho(LogEcho::problems);
    Crowd crowd;
    double times[2] = {};
    for (int run = 0; run < 3; ++run) {
        for (int level : {0, 1}) {
            setQualityLevel(level);
            crowd.run(0.5f, true);
            times[level] += middle(crowd.run(2, true));
        }
    }
    return Row{times[0], "ms", times[1], 1.05};
});

// All go off within a second, wherever the avatars run.
const Bench grenades("slowest frame while forty grenades burst in Yard", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Crowd crowd;
    constexpr int count = 40, runs = 10;
    std::vector<double> slowest;
    for (int run = 0; run < runs; ++run) {
        int thrown = 0;
        auto burst = [&](float time) {
            for (; thrown < std::min(count, static_cast<int>(time * count)); ++thrown) {
                const Vector3 place = Fight::middle + rotationAbout(up, static_cast<float>(thrown) * 70) * forward * 5.f;
                Ref<Object> grenade = realtime().create("Grenade_Frag", place);
                auto hit = make<DamageMessage>();
                hit->damage = 1;
                hit->weaponType = WeaponType::Grenade;
                hit->id_killer = Tess::BCS->ps->onlineId;
                grenade->get<NetGrenadeScript>()->detonateTime = 0;
                grenade->send("SetDamageParam", hit);
                grenade->send("Detonate");
            }
        };
        slowest.push_back(crowd.run(2, true, burst).back());
    }
    std::ranges::sort(slowest);
    return Row{middle(slowest), "ms", 16};
});

const Bench memory("memory while twelve avatars fire in Yard", [] {
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    return Row{median([&] {
                   FILE* fight = popen(("'" + self + "' --fight-memory").c_str(), "r");
                   double megabytes = 0;
                   const bool answered = fight && std::fscanf(fight, "%lf", &megabytes) == 1;
                   if (!fight || pclose(fight) != 0 || !answered) throw std::runtime_error("the fight failed");
                   return megabytes;
               }),
               "MB", 160};
});

const Bench played("twelve avatars fire in Yard, without", [] {
    setLogEcho(LogEcho::problems);
    Crowd crowd;
    crowd.run(5, false);
    return Row{middle(crowd.run(10, false)), "ms", 3};
});

}

int tess::bench::printFightMemory() {
    setLogEcho(LogEcho::nothing);
    setQualityLevel(0);
    Crowd crowd;
    crowd.run(10, true);
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    std::printf("%.1f\n", double(resident * sysconf(_SC_PAGESIZE)) / 1e6);
    return 0;
}
