#include "engine/base/WallClock.h"
#include "engine/base/files.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Realtime.h"
#include "tests/services/Player.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <random>

using namespace tess;
using testing::StartsWith;

namespace {

// A game that talks to a server over connections that it keeps.
class Game {
public:
    Game(ServerProcess& server) : server_(server) {}

    Player player;

    Transfer start(const Form& form, const std::string& key) {
        std::string token(protocol::tokenPrefix);
        return http.post(server_.address(protocol::scriptPath), form,
                         {.headers = {{std::string(protocol::keyHeader), key},
                                      {std::string(protocol::tokenHeader), token + player.token}}});
    }
    std::string send(const Form& form) { return wait(start(form, protocol::newKey())).text(); }
    Json login() { return player.readLogin(send(player.loginForm()))["r"]; }
    Transfer wait(Transfer transfer) {
        while (!transfer.finished()) http.poll(0.05f);
        return transfer;
    }

    HttpClient http;

private:
    ServerProcess& server_;
};

Form oneGrenade(const Game& game) { return game.player.form(6, {{"itemnum", "1"}, {"itemscount", "1"}}); }

}

TEST(Server, HandsOutFilesBelowTheAssetFolderOnly) {
    auto folder = std::filesystem::temp_directory_path() / ("tessora assets " + protocol::newKey());
    std::filesystem::create_directories(folder / "open");
    const Bytes large = randomBytes(3'000'000);
    writeFile(folder / "open" / "карта 1.zip", large);
    writeFile(folder / "secret", "secret");
    ServerProcess server({"--assets", folder / "open"});
    Game game(server);
    auto get = [&](std::string_view path) { return game.wait(game.http.get(server.address(path))); };

    EXPECT_EQ(get("/").text(), "tessora-server " + std::string(protocol::version) + "\n");
    EXPECT_EQ(get("/assets/карта 1.zip").data(), large);
    Transfer head = game.wait(game.http.head(server.address("/assets/карта 1.zip")));
    EXPECT_EQ(head.status(), 200);
    EXPECT_TRUE(head.data().empty());
    for (const char* path : {"/assets/", "/assets/none", "/assets/%2e%2e/secret", "/assets/..%2fsecret",
                             "/assets//etc/hostname", "/assets/%2fetc/hostname", "/assets/a%00", "/secret"})
        EXPECT_EQ(get(path).status(), 404) << path;
    std::filesystem::remove_all(folder);
}

TEST(Server, EndsWhenNoGameUsesItAnyLonger) {
    ServerProcess server({"--end-after", "1"});
    Game game(server);
    Transfer presence = game.http.get(server.address(protocol::presencePath), {.limits = noLimits});
    for (int64_t until = milliseconds() + 1500; milliseconds() < until;) game.http.poll(0.1f);
    EXPECT_FALSE(presence.finished());
    presence.release();
    EXPECT_TRUE(server.waitForEnd(10));
}

TEST(Server, TakesTheCommandsOfTests) {
    ServerProcess server;
    Game game(server);
    game.login();
    std::string account = std::to_string(game.player.id);
    EXPECT_EQ(server.command("set " + account + " name Ann of the Hills"), "ok");
    EXPECT_EQ(game.login()[protocol::record::name].text(), "Ann of the Hills");
    EXPECT_EQ(server.command("lose 1"), "ok");
    const std::string key = protocol::newKey();
    EXPECT_EQ(game.wait(game.start(oneGrenade(game), key)).failure(), Transfer::Failure::noAnswer);
    EXPECT_THAT(game.wait(game.start(oneGrenade(game), key)).text(), StartsWith("0^0^470^"));
    const Form tooLong = game.player.form(12, {{"newname", std::string(1'000'000, 'a')}});
    EXPECT_EQ(game.wait(game.start(tooLong, key)).status(), 413);
    EXPECT_EQ(server.command("ban " + account), "ok");
    EXPECT_EQ(game.send(oneGrenade(game)), "ban");
    EXPECT_THAT(server.command("sing"), StartsWith("error "));
}

TEST(Server, TheRelayTakesTheTokenOfTheLogin) {
    ServerProcess server;
    Game game(server);
    game.login();
    const std::string id = std::to_string(game.player.id), token = game.player.token;
    auto enter = [&](const std::string& id, const std::string& token, const std::string& nickname = "") {
        Realtime realtime;
        realtime.address.url = "ws" + server.address(protocol::realtimePath).substr(4);
        realtime.credentials = {{"id", id}, {"token", token}};
        realtime.player().nickname = nickname;
        realtime.connect("1");
        while (realtime.state() == Realtime::State::connecting) realtime.dispatch();
        return realtime.connected();
    };
    EXPECT_TRUE(enter(id, token));
    EXPECT_TRUE(enter(id, token, game.player.uid));
    EXPECT_FALSE(enter(id, token, "mob@" + std::string(32, '0'))) << "somebody else's";
    EXPECT_FALSE(enter(id, token + "0"));
    EXPECT_FALSE(enter("1" + id, token));

    Realtime playing;
    playing.address.url = "ws" + server.address(protocol::realtimePath).substr(4);
    playing.credentials = {{"id", id}, {"token", token}};
    playing.connect("1");
    while (playing.state() == Realtime::State::connecting) playing.dispatch();
    server.command("ban " + id);
    for (int64_t end = milliseconds() + 5000; playing.connected() && milliseconds() < end;) playing.dispatch();
    EXPECT_FALSE(playing.connected()) << "he is sent away at once";
    EXPECT_FALSE(enter(id, token));
}

namespace {

// Buys all the time while the server is killed and started again. Balance and items must agree with what was answered.
void buyWhileItIsKilled(int kills) {
    constexpr int start = 100'000'000;
    ServerProcess server;
    Game game(server);
    game.login();
    server.command("set " + game.player.uid + " money " + std::to_string(start));

    std::mt19937 random(1);
    int bought = 0;
    for (int i = 0; i < kills; ++i) {
        const int64_t end = milliseconds() + std::uniform_int_distribution(5, 60)(random);
        for (bool killed = false; !killed; ++bought) {
            const Form form = oneGrenade(game);
            const std::string key = protocol::newKey();
            Transfer purchase = game.start(form, key);
            while (!purchase.ok()) {
                game.http.poll(0.001f);
                if (milliseconds() >= end && !killed) {
                    server.kill();
                    server.restart();
                    killed = true;
                }
                if (purchase.finished() && !purchase.ok()) purchase = game.start(form, key);
            }
            ASSERT_THAT(purchase.text(), StartsWith("0^0^"));
        }
        Json record = game.login();
        ASSERT_EQ(record[protocol::record::money].as<int>(), start - 30 * bought);
        ASSERT_THAT(record[protocol::record::items].text(), StartsWith("2;" + std::to_string(3 + bought) + ";"));
    }
    EXPECT_GT(bought, kills);
}

}

TEST(Server, NothingPaidIsLostOrPaidTwiceWhenItIsKilled) { buyWhileItIsKilled(10); }
TEST(ServerLong, NothingPaidIsLostOrPaidTwiceWhenItIsKilledAHundredTimes) { buyWhileItIsKilled(100); }
