#include "game/core/GameType.h"
#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace tess;

// The displays of a battle on the narrowest phones, in the language with the longer words.
TEST(PhoneLong, NothingCoversAnythingInABattle) {
    ServerProcess server;
    const char* language = std::getenv("LANG");
    const std::string before = language ? language : "";
    setenv("LANG", "ru_RU.UTF-8", 1);
    RunningGame game("Entry", {"--server", server.address(""), "--settings", (server.folder / "ann").string(), "--phone",
                               "--size", "1334x750"});
    setenv("LANG", before.c_str(), 1);
    game.click("guest");
    game.say("until home:object.active true 20");
    for (GameType type : {GameType::hide, GameType::escape, GameType::survival, GameType::shooter, GameType::teams,
                          GameType::captureTheFlag, GameType::dominating, GameType::bomb}) {
        const std::string number = std::to_string(static_cast<int>(type));
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType " + number + " -1 false");
        ASSERT_TRUE(soon(
            [&] {
                game.ask("tap redJoin");
                return game.ask("get Player(copy):PlayerScript.initialized") == "ok true";
            },
            60));
        for (int second = 0; second < 4; ++second) {    // orders and messages come and go
            game.say("wait 1");
            EXPECT_EQ(game.ask("faults"), "ok") << number;
        }
        game.say("press Tab");
        game.say("wait 0.2");
        EXPECT_EQ(game.ask("faults"), "ok") << "the table of " << number;
        game.say("release Tab");
        game.say("call Battle ExitGame");
        game.say("until home:object.active true 30");
    }
}
