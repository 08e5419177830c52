#include "engine/base/maths.h"
#include "tests/net/Proxy.h"
#include "tests/net/RelayServer.h"
#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <list>
#include <sstream>

using namespace tess;

namespace {

// One of two players in a room: his own avatar, and the other's as he sees it.
class Fighter {
public:
    explicit Fighter(uint16_t port) : game("samples/battle", {"--server", "http://127.0.0.1:" + std::to_string(port)}) {}

    void meet() {
        game.say("until Player(copy)[2]:PlayerScript.initialized true 20");
        bool ownIsFirst = game.say("get Player(copy)[1]:PlayerScript.type") == "0";
        own = ownIsFirst ? "Player(copy)[1]" : "Player(copy)[2]";
        other = ownIsFirst ? "Player(copy)[2]" : "Player(copy)[1]";
    }
    std::string get(const std::string& avatar, const std::string& field) { return game.say("get " + avatar + ":" + field); }
    Vector3 place(const std::string& avatar) {
        Vector3 at(0);
        std::istringstream(get(avatar, "object.position")) >> at.x >> at.y >> at.z;
        return at;
    }

    // In company of more than one.
    void join(int players) {
        game.say("until Player(copy)[" + std::to_string(players) + "]:PlayerScript.initialized true 60");
        for (int i = 1; i <= players; ++i) {
            own = "Player(copy)[" + std::to_string(i) + "]";
            if (get(own, "PlayerScript.type") == "0") return;
        }
    }

    RunningGame game;
    std::string own, other;
};

bool soon(const std::function<bool()>& holds, double seconds = 1) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!holds()) {
        if (std::chrono::steady_clock::now() > end) return false;
    }
    return true;
}

}

TEST(Battle, TwoPlayersSeeWhatTheOtherDoes) {
    RelayServer server;
    Proxy line(server.port());
    Fighter a(line.port()), b(server.port());
    a.meet();
    b.meet();
    auto seesPlace = [&] { return glm::distance(b.place(b.other), a.place(a.own)) < 0.3f; };

    a.game.say("call " + a.own + " Teleport 20,5.5,20");
    a.game.say("set " + a.own + ":PlayerScript.rotationX 0");
    a.game.say("press W");
    a.game.say("wait 0.4");
    a.game.say("release W");
    EXPECT_GT(a.place(a.own).z, 21);
    EXPECT_TRUE(soon(seesPlace));

    a.game.say("look 300 0");
    EXPECT_TRUE(soon([&] {
        return std::abs(std::stof(b.get(b.other, "object.rotation").substr(2)) -
                        std::stof(a.get(a.own, "object.rotation").substr(2))) < 3;
    }));

    a.game.say("press LeftControl");
    EXPECT_TRUE(soon([&] { return b.get(b.other, "PlayerScript.crouches") == "true"; }));
    a.game.say("release LeftControl");
    a.game.say("press Space");
    EXPECT_TRUE(soon([&] { return b.place(b.other).y > 5.9f; }));
    a.game.say("release Space");

    line.refuse(true);
    line.cut();
    a.game.say("until Battle:BattleControllerScript.isReconnecting true 5");
    line.refuse(false);
    a.game.say("until Battle:BattleControllerScript.isReconnecting false 10");
    a.meet();
    EXPECT_TRUE(soon(seesPlace, 3)) << a.place(a.own).z << " is seen at " << b.place(b.other).z;
}

TEST(Battle, FingersPlayToo) {
    RunningGame game("samples/battle");
    auto speed = [&] {
        std::string velocity = game.say("get Player(copy):PlayerScript.moveDir");
        return std::stof(velocity.substr(velocity.rfind(' ')));
    };
    game.say("until Player(copy):PlayerScript.initialized true 10");
    game.say("touch 1 90 95");
    game.say("touch 1 90 150");
    game.say("wait 0.1");
    EXPECT_GT(speed(), 3);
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
    EXPECT_GT(height("Corpse(copy)/bones/Rig Pelvis"), ground + 0.5f);
    EXPECT_TRUE(soon([&] { return height("Corpse(copy)/bones/Rig Pelvis") < ground + 0.4f; }, 3));
}

// As a new round does: here on one spot, and wherever the rules find room around the only place.
TEST(BattleLong, FiveWhoAreRevivedAtOnceStayOnTheGround) {
    constexpr int count = 5;
    RelayServer server;
    std::list<Proxy> lines;
    std::vector<std::unique_ptr<Fighter>> players;
    for (int i = 0; i < count; ++i) {
        lines.emplace_back(server.port()).setDelay(0.03 + 0.03 * i);
        players.push_back(std::make_unique<Fighter>(lines.back().port()));
    }
    for (auto& player : players) player->join(count);
    for (const char* order : {" SurvivalRespawn 30,5.5,16", " Respawn"}) {
        for (auto& player : players) player->game.say("call " + player->own + order);
        players.front()->game.say("wait 4");
        std::vector<Vector3> places;
        for (auto& player : players) {
            const Vector3 place = places.emplace_back(player->place(player->own));
            EXPECT_NEAR(place.y, 5.5f, 0.1f) << order;
            EXPECT_LT(glm::distance(place, {30, 5.5f, 16}), 6);
            for (size_t other = 0; other + 1 < places.size(); ++other)
                EXPECT_GT(glm::distance(place, places[other]), 0.5f) << order;
        }
    }
}
