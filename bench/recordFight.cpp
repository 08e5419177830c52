#include "bench/Fight.h"
#include "bench/Recording.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "services/front/Front.h"
#include "tests/services/smallCatalogue.h"

#include <cmath>
#include <csignal>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace tess::bench {

namespace {

constexpr float radius = 4.5f, seconds = 24;
constexpr float overHeads = 13;    // degrees, so that all are still there at the end

std::function<std::unique_ptr<Connection>(const RelayAddress&)> relayAt(int port) {
    return [port](RelayAddress address) {
        address.url = "ws://127.0.0.1:" + std::to_string(port) + "/realtime";
        return connectTo(address);
    };
}

// Frames without a picture, at their usual pace.
void play(App& app, double seconds, const std::function<void()>& beforeFrame = {}) {
    const double end = steadyTime() + seconds;
    for (double last = steadyTime(); last < end;) {
        std::this_thread::sleep_for(std::chrono::duration<double>(last + 1 / 60.0 - steadyTime()));
        for (const Ref<Camera>& camera : world().all<Camera>()) camera->setEnabled(false);
        if (beforeFrame) beforeFrame();
        const double now = steadyTime();
        app.frame(now - std::exchange(last, now));
    }
}

void nameMember(int number) {
    realtime().player().nickname = "player " + std::to_string(number);
    realtime().credentials = {{"id", std::to_string(number)}, {"token", ""}};
}

}

std::filesystem::path fightFile() { return std::filesystem::path(BENCH_FOLDER) / "fight.recording"; }

// Runs around the middle, looks and shoots across it.
int joinFight(int number, int port) {
    Fight fight([=](const RelayAddress& address) {
        nameMember(number);
        return relayAt(port)(address);
    });
    Ref<PlayerScript> self = Tess::BCS->ps;
    const float angle = static_cast<float>(number) * 6.283f / (Fight::players - 1);
    self->Teleport(Fight::middle + radius * Vector3(std::cos(angle), 0, std::sin(angle)));
    constexpr int weapons[] = {3, 13, 1, 2, 4};
    self->ChangeWeapon(weapons[static_cast<size_t>(number) % std::size(weapons)], -1);
    play(fight.app, 1);    // the mouse is captured by then
    input::feed::key(Key::D, true);
    input::feed::key(Key::Mouse0, true);
    play(fight.app, 120, [&] {
        const Vector3 way = Fight::middle - self->transform().position();
        const float tooFar = glm::length(Vector2(way.x, way.z)) - radius;
        self->rotationX = yawOf(way) - std::clamp(tooFar * 20, -40.f, 40.f);
        self->rotationY = overHeads;
    });
    return 0;
}

int recordFight() {
    GameServer game(":memory:", smallCatalogue());
    Relay relay([](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, steadyTime);
    FrontOptions options;
    options.port = 0;
    Front front(options, game, relay);
    std::thread server([&] { front.run(); });

    std::vector<pid_t> others;
    for (int i = 1; i < Fight::players; ++i) {
        std::string program = std::filesystem::read_symlink("/proc/self/exe"), what = "--join-fight",
                    number = std::to_string(i), port = std::to_string(front.port());
        char* arguments[] = {program.data(), what.data(), number.data(), port.data(), nullptr};
        if (posix_spawn(&others.emplace_back(), program.c_str(), nullptr, nullptr, arguments, environ))
            throw std::runtime_error("can't start " + program);
    }
    std::this_thread::sleep_for(std::chrono::seconds(30));
    Recording recording;
    {
        Fight fight([&](const RelayAddress& address) {
            nameMember(Fight::players);
            return record(relayAt(front.port())(address), recording);
        });
        Tess::BCS->ps->Teleport(Fight::ownPlace);
        play(fight.app, seconds);
        logInfo(std::to_string(Tess::BCS->playersInfo.size()) + " players, " + std::to_string(recording.messages.size()) +
                " messages");
    }
    for (pid_t other : others) {
        kill(other, SIGKILL);
        waitpid(other, nullptr, 0);
    }
    front.stop();
    server.join();
    recording.write(fightFile());
    return 0;
}

}
