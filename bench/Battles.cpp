#include "bench/Battles.h"

#include "bench/Game.h"
#include "bench/Sampler.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/graphics/drawing.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/TeamControllerBase.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2UI.h"
#include "game/vehicles/TransportScript.h"
#include "game/weapons/Mind.h"
#include "tests/services/ServerProcess.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <functional>
#include <thread>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tess::bench {

namespace {

constexpr double frameSeconds = 1 / 60.0;

struct Plan {
    GameType type;
    int map;
    const char* name;
};
constexpr Plan plans[] = {
    {GameType::hide, 2, "infection in Hospital"}, {GameType::shooter, 1, "everybody for himself in Yard"},
    {GameType::escape, 4, "escape in Subway"},    {GameType::captureTheFlag, 1, "flags in Yard"},
    {GameType::survival, 5, "siege in Ruins"},    {GameType::teams, 1, "teams in Yard"},
    {GameType::hide, 3, "infection in Depot"},    {GameType::dominating, 1, "points in Yard"},
    {GameType::bomb, 1, "bomb in Yard"},          {GameType::shooter, 5, "everybody for himself in Ruins"},
};

double milliseconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Notes the frames that took more processor time than players should have to spend.
class Watch {
public:
    void frame(const std::string& when, const std::function<void()>& run) {
        sampler_.forget();
        Frame frame{-milliseconds(CLOCK_THREAD_CPUTIME_ID), -milliseconds(CLOCK_PROCESS_CPUTIME_ID), when, {}, 0};
        run();
        frame.core += milliseconds(CLOCK_THREAD_CPUTIME_ID);
        frame.all += milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        wasInBattle_ = std::exchange(isInBattle_, Tess::BCS && Tess::BCS->ps && !isSceneCovered());
        if (!wasInBattle_ || !isInBattle_) {
            if (frame.core > between_.core) between_ = frame;
            return;
        }
        ++count_;
        core_ += frame.core;
        all_ += frame.all;
        if (frame.weight() <= 1) return;
        ++tooLong_;
        frame.triangles = lastDrawCounts().triangles;
        frame.stacks = sampler_.stacks();
        slow_.push_back(std::move(frame));
        if (slow_.size() > 2 * shown) sort();
    }
    void print() {
        sort();
        std::printf("%d frames, %d of them above %.0f ms of the main core or %.0f ms of all cores\n", count_, tooLong_,
                    mostOfCore, mostOfAll);
        std::printf("On average a frame takes %.1f ms of the main core and %.0f ms of all cores\n", core_ / count_,
                    all_ / count_);
        for (const Frame& frame : slow_)
            std::printf("%5.1f %5.0f  %s, %d triangles: %s\n", frame.core, frame.all, frame.when.c_str(), frame.triangles,
                        Sampler::busiest(frame.stacks).c_str());
        std::printf("The longest frame behind a loading screen or in a menu took %.1f ms: %s\n", between_.core,
                    between_.when.c_str());
    }

private:
    static constexpr double mostOfCore = 12, mostOfAll = 60;    // milliseconds
    struct Frame {
        double core = 0, all = 0;    // processor time of the main thread and of all threads
        std::string when;
        std::vector<Sampler::Stack> stacks;
        int triangles = 0;
        double weight() const { return std::max(core / mostOfCore, all / mostOfAll); }
    };
    void sort() {    // keeps the longest ones
        std::ranges::sort(slow_, std::greater(), &Frame::weight);
        if (slow_.size() > shown) slow_.resize(shown);
    }
    static constexpr size_t shown = 40;
    Sampler sampler_;
    std::vector<Frame> slow_;
    Frame between_;
    int count_ = 0, tooLong_ = 0;
    double core_ = 0, all_ = 0;    // milliseconds of all frames together
    bool isInBattle_ = false, wasInBattle_ = false;
};

// The game of one player, from the sign-in on. A bot's mind plays his avatar.
class Player {
public:
    // The games of others have no watch and aren't drawn. Alone, a player has all others as bots, and his clock shows 60 frames
    // a second however long they take.
    Player(const std::string& server, const std::string& settings, Watch* watch, bool isAlone)
        : app(options(server, settings)), watch_(watch), isAlone_(isAlone) {
        app.setDrawing(watch);
        reachMenu();
        Tess::GPS->glory = 100;    // new players fight alone
    }

    void fight(const Plan& plan, double seconds) {
        name_ = plan.name;
        began_ = now_;
        OnlineManager::instance()->QuickPlayType(static_cast<int>(plan.type), plan.map, isAlone_);
        until([] {
            const Ref<Object> sides = Tess::BCS ? Tes2UI::FindObject("start_teams") : nullptr;
            if (sides && sides->isSwitchedOn() && !Tess::BCS->ps) {
                sides->setActive(false);
                const auto teams = Tess::BCS->gameTypeController.as<TeamControllerBase>();
                teams->EnterGame(teams->DetectTeam());
            }
            return Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->mind;
        });
        Tess::BCS->ps->mind = Mind::ofBots(Tess::BCS->ps->object());
        if (traitsOf(plan.type).isHunt) {    // two rounds
            play(seconds / 2);
            endRound();
        }
        play(seconds - (now_ - began_));
        endRound();
        play(5);
        if (Tess::BCS) Tess::BCS->ExitGame();
        reachMenu();
    }

private:
    static App::Options options(const std::string& server, const std::string& settings) {
        std::filesystem::create_directories(settings);
        std::ofstream(settings + "/settings.txt", std::ios::app) << "text\tsocialmenu.sn2\tmob\nint\ttutorial\t99\n";
        App::Options options = offscreenGame();
        options.settings = settings;
        options.server = server;
        options.scene = "Entry";
        return options;
    }

    void frame() {
        const double start = steadyTime(), last = now_;
        now_ = isAlone_ ? last + frameSeconds : start;
        char when[80];
        std::snprintf(when, sizeof when, "%s, %.1f s", name_.c_str(), now_ - began_);
        auto run = [&] { app.frame(now_ - last); };
        watch_ ? watch_->frame(when, run) : run();
        if (!isAlone_) std::this_thread::sleep_for(std::chrono::duration<double>(start + frameSeconds - steadyTime()));
    }
    void frames(double seconds) {
        for (const double end = now_ + seconds; now_ < end;) frame();
    }
    void until(const std::function<bool()>& isMet) {
        for (const double end = steadyTime() + 60; !isMet(); frame()) {
            if (steadyTime() > end) throw std::runtime_error(name_ + " doesn't begin");
        }
    }
    void reachMenu() {
        until([] { return world().activeScene() == "MainMenu" && OnlineManager::instance(); });
        frames(2);
    }
    static void endRound() {
        if (Tess::BCS) Tess::BCS->gameEndTime = static_cast<int>(realTime());
    }

    void play(double seconds) {
        for (const double end = now_ + seconds; now_ < end && Tess::BCS; frame()) {
            if (Tess::BCS->gameProcess == Battle::GameProcess::game && Tess::BCS->ps) act(*Tess::BCS->ps);
        }
    }
    // Brings his bots and the dead back into the battle. All throw things, and he changes weapons and takes vehicles.
    void act(PlayerScript& self) {
        std::vector<Ref<PlayerScript>> own = world().all<PlayerScript>();
        std::erase_if(own, [](const Ref<PlayerScript>& avatar) { return !avatar->runsHere(); });
        for (const Ref<PlayerScript>& avatar : own) {
            if (!rules().traits().hasZombies && avatar->dead && avatar->nextRespawnTime < gameTime()) avatar->Respawn();
        }
        if (nextAct_ > now_ || self.dead) return;
        nextAct_ = now_ + 0.5;
        if (own.size() < (isAlone_ ? 12 : 3)) Tess::BCS->object().send("SpawnBot", randomInt(0, 2));
        for (const Ref<PlayerScript>& avatar : own) {
            if (!avatar->isZombie() && randomInt(0, 8) == 0) avatar->DoUseMagic(randomInt(1, 12), 0);
        }
        constexpr int guns[] = {1, 2, 3, 4, 5, 6, 7, 8, 10, 11, 12, 13, 14, 15, 16, 17, 19, 20, 21};
        if (!self.isZombie() && randomInt(0, 10) == 0) self.GetNewWeapon(guns[randomInt(0, std::size(guns))], 200, -1);
        if (self.isSeated || randomInt(0, 20) > 0) return;
        for (const Ref<TransportScript>& vehicle : world().all<TransportScript>())
            vehicle->object().send("TryToDrive", self.onlineId);
    }

    App app;
    Watch* const watch_;
    const bool isAlone_;
    std::string name_ = "start";
    double now_ = steadyTime(), began_ = now_, nextAct_ = 0;
};

// Three more players, in processes of their own.
class Others {
public:
    Others(const std::string& server, const std::string& folder, const Plan& plan) {
        for (int i = 0; i < 3; ++i) {
            const std::string program = std::filesystem::read_symlink("/proc/self/exe");
            std::string words[] = {program, "--join-battle", server, folder + "/other" + std::to_string(i), plan.name};
            std::vector<char*> arguments;
            for (std::string& word : words) arguments.push_back(word.data());
            arguments.push_back(nullptr);
            if (posix_spawn(&games_.emplace_back(), program.c_str(), nullptr, nullptr, arguments.data(), environ))
                throw std::runtime_error("can't start " + program);
        }
    }
    ~Others() {
        for (pid_t game : games_) {
            kill(game, SIGKILL);
            waitpid(game, nullptr, 0);
        }
    }

private:
    std::vector<pid_t> games_;
};

}

int playBattles(double minutes, const std::string& word, bool isAlone) {
    setLogEcho(LogEcho::problems);
    std::vector<Plan> chosen(std::begin(plans), std::end(plans));
    std::erase_if(chosen, [&](const Plan& plan) { return std::string(plan.name).find(word) == std::string::npos; });
    const ServerProcess server;
    Watch watch;
    {
        Player player(server.address(""), server.folder / "player", &watch, isAlone);
        for (const Plan& plan : chosen) {
            std::optional<Others> others;
            if (!isAlone) others.emplace(server.address(""), server.folder, plan);
            player.fight(plan, minutes * 60 / static_cast<double>(chosen.size()));
        }
    }
    watch.print();
    return 0;
}

int joinBattle(const std::string& server, const std::string& settings, const std::string& name) {
    setLogEcho(LogEcho::nothing);
    Player player(server, settings, nullptr, false);
    player.fight(*std::ranges::find(plans, name, &Plan::name), 3600);
    return 0;
}

}
