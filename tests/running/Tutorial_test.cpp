#include "engine/base/Settings.h"
#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <cmath>
#include <cstdio>
#include <fstream>

using namespace tess;

namespace {

// Starts the game for the first time, and plays with keys or with fingers.
class Newcomer {
public:
    Newcomer(const ServerProcess& server, bool hasFingers) : hasFingers_(hasFingers), folder_(server.folder / "newcomer") {
        std::filesystem::create_directories(folder_);
        std::ofstream(folder_ / "settings.txt");    // nothing is remembered
        options_ = {"--server", server.address(""), "--settings", folder_.string()};
        if (hasFingers) options_.insert(options_.end(), {"--phone", "--size", "844x390"});
    }
    void start() {
        game_.reset();
        game_ = std::make_unique<RunningGame>("Entry", options_);
    }
    RunningGame& operator*() { return *game_; }
    RunningGame* operator->() { return game_.get(); }

    void waitForStep(int step, int seconds = 10) {
        game_->say("until Tutorial:TutorialController.step " + std::to_string(step) + ' ' + std::to_string(seconds));
    }
    bool isThere(const std::string& object) { return game_->ask("find " + object).starts_with("ok"); }

    void lookAround() {
        if (!hasFingers_) return static_cast<void>(game_->say("look 200 0"));
        for (int x : {500, 560, 620, 680}) game_->say("touch 2 " + std::to_string(x) + " 200");
        game_->say("touch 2 up");
    }
    void press(const std::string& key, const std::string& button) {
        if (hasFingers_) {
            for (int tries = 0; tries < 20 && game_->ask("tap controls/" + button) != "ok"; ++tries) game_->say("wait 0.05");
            return;
        }
        game_->say("press " + key);
        game_->say("wait 0.05");
        game_->say("release " + key);
    }
    // As somebody does who sees that nothing has happened.
    void pressUntil(int step, const std::string& key, const std::string& button) {
        const std::string isThere = "until Tutorial:TutorialController.step " + std::to_string(step) + " 1";
        for (int tries = 0; tries < 5; ++tries) {
            press(key, button);
            if (game_->ask(isThere).starts_with("ok")) return;
        }
        ADD_FAILURE() << key << " doesn't lead to step " << step;
    }
    void walkTo(float x, float z, bool jumps = false) {
        walk(true);
        for (int tries = 0; tries < 300; ++tries) {
            const auto [dx, dz] = wayTo(x, z);
            if (std::hypot(dx, dz) < 0.6f) break;
            if (jumps && tries % 4 == 0) press("Space", "jump");
            game_->say("wait 0.03");
        }
        walk(false);
        const auto [dx, dz] = wayTo(x, z);
        EXPECT_LT(std::hypot(dx, dz), 1.5f) << "on the way to " << x << ' ' << z;
    }
    void turnTo(float x, float z) {
        wayTo(x, z);
        game_->say("wait 0.05");
    }
    void strike(const std::string& target, float reach) {
        for (int tries = 0; tries < 600 && isThere(target); ++tries) {
            float x = 0, y = 0, z = 0;
            std::sscanf(game_->ask("get " + target + ":object.position").c_str(), "ok %f %f %f", &x, &y, &z);
            const auto [dx, dz] = wayTo(x, z);
            if (std::hypot(dx, dz) > reach) {
                walk(true);
                game_->say("wait 0.1");
                continue;
            }
            walk(false);
            press("Mouse0", "fire");
            if (game_->ask("get " + target + ":Pawn.dead") == "ok true") break;
        }
        walk(false);
    }

private:
    // Turns there as well.
    std::pair<float, float> wayTo(float x, float z) {
        float ownX = 0, y = 0, ownZ = 0;
        std::sscanf(game_->say("get Player(copy):object.position").c_str(), "%f %f %f", &ownX, &y, &ownZ);
        const float yaw = std::atan2(x - ownX, z - ownZ) * 180 / 3.14159f;
        game_->say("set Player(copy):PlayerScript.rotationX " + std::to_string(yaw));
        game_->say("set Player(copy):PlayerScript.rotationY -5");
        return {x - ownX, z - ownZ};
    }
    void walk(bool on) {
        if (std::exchange(walks_, on) == on) return;
        if (!hasFingers_) return static_cast<void>(game_->say(on ? "press W" : "release W"));
        if (!on) return static_cast<void>(game_->say("touch 1 up"));
        game_->say("touch 1 118 100");
        game_->say("touch 1 118 150");
    }

    const bool hasFingers_;
    const std::filesystem::path folder_;
    std::vector<std::string> options_;
    std::unique_ptr<RunningGame> game_;
    bool walks_ = false;
};

void goHome(RunningGame& game) {
    game.say("until dialog_select_characters:object.active true 20");
    EXPECT_EQ(game.say("scene"), "MainMenu");
}

void playToTheEnd(bool hasFingers) {
    ServerProcess server;
    Newcomer player(server, hasFingers);
    player.start();
    player->click("guest");
    player.waitForStep(0, 40);
    player->say("until Player(copy):PlayerScript.initialized true 20");
    player.lookAround();
    player.waitForStep(1);
    player.walkTo(4.5f, 8);
    player.waitForStep(2);
    player.walkTo(4.5f, 13);
    player.walkTo(4, 19, true);
    player.walkTo(4, 21.5f);
    player.walkTo(12.3f, 21.7f);
    player.turnTo(14, 22);    // the locker
    player.pressUntil(3, "F", "use");
    player.waitForStep(4, 15);
    player.pressUntil(5, "F", "use");
    player.walkTo(13.5f, 19);
    player.walkTo(14.5f, 14);
    player.walkTo(13.5f, 12);
    player.pressUntil(6, "E", "use");
    player.walkTo(15.5f, 8.5f);
    for (const char* zombie : {"Zombie1", "Zombie2", "Zombie3"}) player.strike(zombie, 14);
    player->say("until Player(copy):PlayerScript.team 0 5");
    player.walkTo(19, 8.5f);
    player.walkTo(24, 8.5f);
    player.walkTo(30, 16);
    player.strike("Runner", 1.8f);
    player.walkTo(41.5f, 18);
    player.walkTo(41.8f, 22);
    player.strike("Hidden", 1.8f);

    // He is asked who he wants to be, and is given him.
    goHome(*player);
    player->click("chemist");
    player->click("characterOk");
    player->say("until dialog_select_characters:object.active false 5");
    EXPECT_EQ(player->say("get Profile:GameParamsScript.playerCharacter"), "1");
    EXPECT_EQ(player->quit(), 0);
    player.start();
    player->say("until home:object.active true 30");
    EXPECT_EQ(player->say("get Profile:GameParamsScript.playerCharacter"), "1");
}

}

TEST(TutorialLong, IsPlayedWithKeys) { playToTheEnd(false); }
TEST(TutorialLong, IsPlayedWithFingers) { playToTheEnd(true); }

TEST(Tutorial, ANewAccountOnADeviceThatKnowsItChoosesItsCharacter) {
    ServerProcess server;
    const std::vector<std::string> options{"--server", server.address(""), "--settings",
                                           (server.folder / "device").string()};
    for (const char* asked : {"false", "true"}) {
        RunningGame game("Entry", options);
        game.click("guest");
        game.say("until home:object.active true 30");
        game.say(std::string("until dialog_select_characters:object.active ") + asked + " 10");
        if (*asked == 't') {
            game.click("chemist");
            game.click("characterOk");
            game.say("until Profile:GameParamsScript.playerCharacter 1 10");
        }
        EXPECT_EQ(game.quit(), 0);
        Settings device(server.folder / "device" / "settings.txt");
        for (const char* key : {"mob.uid", "mob.secret", "socialmenu.sn2"}) device.set(key, std::string());
        device.save();
    }
}

TEST(Tutorial, ItComesOnceAndAClosedGameStillOffersTheFirstCharacter) {
    for (const bool skips : {false, true}) {
        ServerProcess server;
        Newcomer player(server, false);
        player.start();
        player->click("guest");
        player.waitForStep(0, 40);
        player->say("until Player(copy):PlayerScript.initialized true 20");
        if (skips) {
            player->say("press Escape");
            goHome(*player);
        }
        EXPECT_EQ(player->quit(), 0);
        player.start();
        player->say("until home:object.active true 30");
        EXPECT_EQ(player->say("scene"), "MainMenu");
        if (!skips) player->say("until dialog_select_characters:object.active true 10");
    }
}
