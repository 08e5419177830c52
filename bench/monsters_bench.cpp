#include "bench/Bench.h"
#include "bench/Fight.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/drawing.h"
#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/World.h"
#include "game/ai/monsters/MonsterScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/world/WorldHolderScript.h"
#include "samples/BotFight.h"
#include "tests/net/LocalConnection.h"

#include <algorithm>
#include <cmath>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr double frameSeconds = 1 / 60.0;

// Eight bots and monsters who hunt them through Yard; nobody dies.
class Hunt {
public:
    explicit Hunt(int count) : app(options()), pack_(Bundle::open(options().content + "/assets7.bundle")) {
        copy(pack_->load<Template>("packs/Assets7"));
        app.setDrawing(false);
        auto& fight = *world().first<samples::BotFight>();
        fight.bots = 8;
        while (fight.fighters().size() < 8) frames(60);
        constexpr const char* kinds[] = {"Monster_Zombie", "Monster_Zombie", "Monster_Dog", "Monster_Shooter"};
        for (int i = 0; i < count; ++i) {
            const Vector3 place = Tess::WHS->monsterRespawnS[static_cast<size_t>(i) % 8]->transform().position();
            realtime().createRoomObject(kinds[i % 4], place);
        }
        monsters = world().all<MonsterScript>();
        frames(300);
    }

    // The middle one of their times, in milliseconds of this core.
    double frames(int count) {
        std::vector<double> times;
        for (int i = 0; i < count; ++i) {
            for (const Ref<PlayerScript>& bot : world().all<PlayerScript>()) bot->health = bot->maxHealth;
            for (const Ref<MonsterScript>& monster : monsters) {
                if (monster) monster->health = 100'000;
            }
            times.push_back(coreMilliseconds([&] { app.frame(frameSeconds); }));
        }
        std::ranges::sort(times);
        return times[times.size() / 2];
    }

    App app;
    std::vector<Ref<MonsterScript>> monsters;

private:
    static App::Options options() {
        App::Options options = offscreenGame();
        options.scene = "samples/bots";
        return options;
    }
    Asset<Bundle> pack_;
};

const Bench own("60 monsters hunt 8 bots in Yard", [] {
    setLogEcho(LogEcho::problems);
    Hunt hunt(60);
    const double time = hunt.frames(1200);
    if (std::ranges::count_if(hunt.monsters, [](const auto& monster) { return monster && !monster->dead; }) < 50)
        logError("too many monsters have died");
    return Row{time, "ms a frame", 3};
});

const Bench crowd("200 monsters hunt 8 bots in Yard, with drawing", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Hunt hunt(200);
    Vector3 middle(0);
    for (const Ref<MonsterScript>& monster : hunt.monsters) middle += monster->transform().position() / 200.f;
    for (const Ref<Camera>& other : world().all<Camera>()) {
        if (!other->isOrthographic) other->setEnabled(false);
    }
    Camera& camera = world().place(std::make_unique<Object>("Eye")).add<Camera>();
    camera.transform().setPosition(middle + Vector3(0, 8, -22));
    camera.transform().lookAt(middle);
    hunt.app.setDrawing(true);
    hunt.frames(60);
    const double time = hunt.frames(300);
    const Bytes picture = captureScreen();
    std::ofstream("build/bench-monsters.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    return Row{time, "ms of the main core", 11};
});

// The game of another player as this one sees it: sixty monsters who run in circles.
class Pacer : public Component, public Streamed {
    COMPONENT(Pacer, Component)

public:
    void stream(ViewStream& stream, const CallInfo&) override {
        constexpr float radius = 4, speed = 4;    // metres, and metres a second
        const float angle = static_cast<float>(steadyTime()) * speed / radius + static_cast<float>(get<NetworkView>()->id);
        stream.write(static_cast<int>(MonsterScript::chase));
        stream.write(transform().position() + radius * Vector3(std::cos(angle), 0, std::sin(angle)));
        stream.write(rotationAbout(up, -glm::degrees(angle)));
        stream.write(0);
        stream.write(60);
    }

private:
    void ignore(const CallInfo&) {}
    void _HoldsWeapon(int, const CallInfo&) {}
    void _RcvInput(int, float, Vector3, const CallInfo&) {}
};
void Pacer::describe(Describe<Pacer>& pacer) {
    for (const char* question : {"_SendMeGameParams", "_SendMyParams"}) pacer.remote(question, &Pacer::ignore, From::anyone);
    pacer.remote("_HoldsWeapon", &Pacer::_HoldsWeapon).remote("_RcvInput", &Pacer::_RcvInput);
}

class Master {
public:
    explicit Master(Relay& relay) {
        realtime.player().nickname = "master";
        realtime.credentials = {{"id", "1"}, {"token", ""}};
        realtime.connector = [&](const RelayAddress&) { return std::make_unique<LocalConnection>(relay); };
        realtime.templates = [](const std::string& name) {
            auto root = std::make_unique<Object>(name);
            NetworkView& view = root->add<NetworkView>();
            view.mostOfMember = view.mostOfRoom = 100;
            root->add<Pacer>();
            return make<Template>(std::move(root));
        };
    }
    void enter() {
        realtime.connect("bench");
        while (realtime.state() != Realtime::State::inLobby) realtime.dispatch();
        realtime.joinOrCreateRoom("fight", {});
        while (realtime.state() != Realtime::State::inRoom) realtime.dispatch();
    }
    void sendMonsters() {
        constexpr const char* kinds[] = {"Monster_Zombie", "Monster_Zombie", "Monster_Dog", "Monster_Shooter"};
        for (int i = 0; i < 60; ++i)
            monsters.push_back(realtime.createRoomObject(kinds[i % 4], Fight::middle + Vector3(i % 10 - 5, 0, i / 10 - 3)));
    }
    void removeMonsters() {
        for (const Ref<Object>& monster : monsters) realtime.destroy(*monster);
    }
    Realtime realtime;
    std::vector<Ref<Object>> monsters;
};

const Bench copies("60 monsters of another client in Yard", [] {
    setLogEcho(LogEcho::problems);
    Relay relay([](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, steadyTime);
    std::unique_ptr<Master> master;
    Fight fight([&](const RelayAddress&) {
        master = std::make_unique<Master>(relay);
        master->enter();
        tess::realtime().credentials = {{"id", "2"}, {"token", ""}};
        return std::make_unique<LocalConnection>(relay);
    });
    const Asset<Bundle> pack = Bundle::open(offscreenGame().content + "/assets7.bundle");
    copy(pack->load<Template>("packs/Assets7"));
    fight.app.setDrawing(false);
    auto frames = [&](int count) {    // at their usual pace, since the records come by the clock
        std::vector<double> times;
        for (int i = 0; i < count; ++i) {
            master->realtime.dispatch();
            const double start = steadyTime();
            times.push_back(coreMilliseconds([&] { fight.app.frame(frameSeconds); }));
            while (steadyTime() < start + frameSeconds) {    // a core that sleeps meanwhile is slow when it wakes up
            }
        }
        std::ranges::sort(times);
        return times[times.size() / 2];
    };
    frames(60);
    master->sendMonsters();
    frames(120);
    const double with = frames(600);
    const size_t seen = world().all<MonsterScript>().size();
    if (seen != 60) logError(std::to_string(seen) + " monsters have come");
    master->removeMonsters();
    frames(60);
    return Row{with - frames(600), "ms a frame", 0.8};
});

}
