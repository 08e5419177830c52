/*
 * Runs the samples/battle scene in real game clients driven by text commands, and compares what
 * one client shows of a player with what that player's own client holds. Where several play, they
 * meet through a RelayServer, and a Proxy on the way lets a test cut or slow a single line. The
 * other tests run one client without either. States arrive late, so they are awaited with soon or
 * an "until" command before anything is compared.
 */
#include "engine/base/maths.h"
#include "tests/net/Proxy.h"
#include "tests/net/RelayServer.h"
#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

#include <list>
#include <memory>
#include <sstream>

using namespace tess;
using fight::Player;

namespace {

std::unique_ptr<DrivenGame> gameAt(uint16_t port) {
    return std::make_unique<RunningGame>("samples/battle",
                                         std::vector<std::string>{"--server", "http://127.0.0.1:" + std::to_string(port)});
}

}

TEST(Battle, TwoPlayersSeeWhatTheOtherDoes) {
    RelayServer server;
    Proxy line(server.port());
    Player a(gameAt(line.port())), b(gameAt(server.port()));
    a.arrive(2);
    b.arrive(2);
    const std::string other = b.copyOf(a);
    // The two places come from separate games at slightly different moments, so this holds only
    // once the mover has stopped; hence soon, and a tolerance.
    auto seesPlace = [&] { return glm::distance(b.place(other), a.place(a.own)) < 0.3f; };

    a.game.say("call " + a.own + " Teleport 20,5.5,20");
    // Heading 0 makes W lead along z, which the next wait relies on: z must grow from 20 to beyond
    // 21.
    a.game.say("set " + a.own + ":PlayerScript.rotationX 0");
    a.game.say("press W");
    ASSERT_TRUE(soon([&] { return a.place(a.own).z > 21; }));
    a.game.say("release W");
    ASSERT_TRUE(soon(seesPlace));

    a.game.say("look 300 0");
    // Cutting two characters drops a one-digit first number and its space: "0 300 0" becomes "300
    // 0", of which stof reads 300.
    ASSERT_TRUE(soon([&] {
        return std::abs(std::stof(b.game.say("get " + other + ":object.rotation").substr(2)) -
                        std::stof(a.game.say("get " + a.own + ":object.rotation").substr(2))) < 3;
    }));

    a.game.say("press LeftControl");
    b.game.say("until " + other + ":PlayerScript.crouches true 5");
    a.game.say("release LeftControl");
    a.game.say("press Space");
    ASSERT_TRUE(soon([&] { return b.place(other).y > 5.9f; }));
    a.game.say("release Space");

    a.game.say("set " + a.own + ":PlayerScript.health 37");    // nobody else has heard of that yet
    // Refusing comes before cutting. Otherwise the client could be back before isReconnecting was
    // ever seen as true.
    line.refuse(true);
    line.cut();
    a.game.say("until Battle:BattleControllerScript.isReconnecting true 5");
    line.refuse(false);
    a.game.say("until Battle:BattleControllerScript.isReconnecting false 10");
    a.arrive(2);
    EXPECT_EQ(a.game.say("get " + a.own + ":PlayerScript.health"), "37");
    ASSERT_TRUE(soon(seesPlace, 3)) << a.place(a.own).z << " is seen at " << b.place(other).z;
}

TEST(Battle, FingersPlayToo) {
    RunningGame game("samples/battle");
    // The last number of the vector is its z. The space that rfind leaves in front does no harm,
    // as stof skips it.
    auto speed = [&] {
        std::string velocity = game.say("get Player(copy):PlayerScript.moveDir");
        return std::stof(velocity.substr(velocity.rfind(' ')));
    };
    game.say("until Player(copy):PlayerScript.initialized true 10");
    game.say("touch 1 90 95");
    game.say("touch 1 90 150");
    ASSERT_TRUE(soon([&] { return speed() > 3; }));
    // A second finger jumps while the first still holds the stick, so both must be followed at
    // once.
    game.say("touch 2 608 64");
    game.say("until Player(copy):PlayerScript.grounded false 1");
    game.say("touch 2 up");
    game.say("touch 1 up");
    game.say("until Player(copy):PlayerScript.grounded true 2");
    EXPECT_EQ(speed(), 0);
}

TEST(Battle, WhoDiesFallsOver) {
    RunningGame game("samples/battle");
    auto height = [&](const std::string& object) {
        float x = 0, y = 0;
        std::istringstream(game.say("get " + object + ":object.position")) >> x >> y;
        return y;
    };
    game.say("until Player(copy):PlayerScript.grounded true 10");
    float ground = height("Player(copy)");
    game.say("call Player(copy) Die 0 0 false -1 50");
    // Checked without waiting, before the body has had time to sink; only then does the lower
    // height below prove a fall.
    EXPECT_GT(height("Corpse(copy)/bones/Rig Pelvis"), ground + 0.5f);
    ASSERT_TRUE(soon([&] { return height("Corpse(copy)/bones/Rig Pelvis") < ground + 0.4f; }, 3));
}

// As a new round does: here on one spot, and wherever the rules find room around the only place.
TEST(BattleLong, FiveWhoAreRevivedAtOnceStayOnTheGround) {
    constexpr int count = 5;
    RelayServer server;
    // A list builds each Proxy in place and never moves it. Declared before the players, the lines
    // are also destroyed after them.
    std::list<Proxy> lines;
    std::vector<std::unique_ptr<Player>> players;
    for (int i = 0; i < count; ++i) {
        // The delays run from 0.03 to 0.15 seconds, so no two clients learn of the others equally
        // late.
        lines.emplace_back(server.port()).setDelay(0.03 + 0.03 * i);
        players.push_back(std::make_unique<Player>(gameAt(lines.back().port())));
    }
    for (auto& player : players) player->arrive(count);
    for (const char* order : {" SurvivalRespawn 30,5.5,16", " Respawn"}) {
        for (auto& player : players) player->game.say("call " + player->own + order);
        // Each place is asked of the player's own game, and each pair is compared once: ten pairs
        // for five players.
        auto areApart = [&] {
            std::vector<Vector3> places;
            for (auto& player : players) places.push_back(player->place(player->own));
            for (size_t i = 0; i < places.size(); ++i) {
                for (size_t other = 0; other < i; ++other) {
                    if (glm::distance(places[i], places[other]) < 0.5f) return false;
                }
            }
            return true;
        };
        ASSERT_TRUE(soon(areApart)) << order;
        for (auto& player : players) {
            const Vector3 place = player->place(player->own);
            EXPECT_NEAR(place.y, 5.5f, 0.1f) << order;
            EXPECT_LT(glm::distance(place, {30, 5.5f, 16}), 8);
        }
    }
}
