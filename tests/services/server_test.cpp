#include "engine/base/WallClock.h"
#include "engine/base/files.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Patience.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "services/gameserver/Database.h"
#include "services/gameserver/requests.h"
#include "tests/services/Player.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <netinet/in.h>
#include <random>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace tess;
using testing::StartsWith;

namespace {

// A game that talks to a server over connections that it keeps.
class Game {
public:
    Game(ServerProcess& server) : server_(server) {}

    Player player;

    Transfer start(const Form& form, const std::string& key, HttpMethod method = HttpMethod::post, float patience = 0) {
        std::string token(protocol::tokenPrefix);
        const TransferOptions options{
            .headers = {{std::string(protocol::keyHeader), key}, {std::string(protocol::tokenHeader), token + player.token}},
            .limits = {.connect = patience}};    // 0: a single try
        const std::string address = server_.address(protocol::scriptPath);
        return method == HttpMethod::post ? http.post(address, form, options)
                                          : http.get(address + "?" + form.encoded(), options);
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

// Connections that never ask anything.
class SilentCrowd {
public:
    SilentCrowd(uint16_t port, int count) {
        rlimit files{};
        getrlimit(RLIMIT_NOFILE, &files);
        files.rlim_cur = files.rlim_max;
        setrlimit(RLIMIT_NOFILE, &files);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(port);
        for (int i = 0; i < count; ++i) {
            sockets.push_back(socket(AF_INET, SOCK_STREAM, 0));
            if (connect(sockets.back(), reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
                throw std::runtime_error("no connection " + std::to_string(i));
        }
    }
    ~SilentCrowd() {
        for (int each : sockets) close(each);
    }
    SilentCrowd(const SilentCrowd&) = delete;

    std::vector<int> sockets;
};

// A client that asks for lists over one connection, as fast as it gets answers.
class Neighbour {
public:
    explicit Neighbour(uint16_t port) : line_(port, 1) {}
    ~Neighbour() {
        shutdown(line_.sockets.front(), SHUT_RDWR);
        thread_.join();
    }
    void waitForRefusal() { isRefused_.wait(false); }

private:
    void ask() {
        std::string questions;
        for (int i = 0; i < 100; ++i) questions += "GET /mainScript.php?requestCode=830 HTTP/1.1\r\n\r\n";
        char answers[65536];
        ssize_t got = 1;
        while (got > 0) {
            send(line_.sockets.front(), questions.data(), questions.size(), MSG_NOSIGNAL);
            got = recv(line_.sockets.front(), answers, sizeof answers, 0);
            if (got <= 0 || std::string_view(answers, got).find(" 429 ") == std::string_view::npos) continue;
            isRefused_ = true;
            isRefused_.notify_all();
        }
    }

    SilentCrowd line_;
    std::atomic<bool> isRefused_ = false;
    std::thread thread_{[this] { ask(); }};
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

TEST(Server, SilentConnectionsShutOutNobodyBehindTheirAddress) {
    ServerProcess server;
    Game early(server), late(server);
    early.login();
    Transfer presence = early.http.get(server.address(protocol::presencePath), {.limits = noLimits});
    SilentCrowd crowd(server.port(), 2100);
    late.login();
    early.http.poll(0.1f);
    EXPECT_FALSE(presence.finished()) << "those that have asked something stay";
}

TEST(Server, ANeighbourWhoAsksWithoutEndShutsOutNobody) {
    ServerProcess server;
    Game game(server);
    game.login();
    Neighbour neighbour(server.port());
    neighbour.waitForRefusal();
    const Transfer clans =
        game.wait(game.start(game.player.form(830, {{"d", "7"}}), protocol::newKey(), HttpMethod::post, Patience::usual));
    EXPECT_THAT(clans.text(), StartsWith("{"));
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

TEST(Server, ARoomShowsTheNameOfTheAccountWithTheTagOfItsClan) {
    ServerProcess server;
    Game game(server);
    game.login();
    const std::string id = std::to_string(game.player.id);
    server.command("set " + id + " name Ann");
    World world;
    Realtime realtime;
    realtime.address.url = "ws" + server.address(protocol::realtimePath).substr(4);
    realtime.credentials = {{"id", id}, {"token", game.player.token}};
    realtime.connect("1");
    auto nameIn = [&](const std::string& room) {
        realtime.player().set({{"@name", "[CUBE]Bob"}});
        while (!realtime.connected()) realtime.dispatch();
        realtime.joinOrCreateRoom(room, {});
        realtime.flush();
        while (!realtime.room()) realtime.dispatch();
        const std::string name = realtime.player().properties["@name"].as<std::string>("");
        realtime.leaveRoom();
        return name;
    };
    EXPECT_EQ(nameIn("first"), "Ann");
    {
        Database database(server.folder / "data" / "accounts.db");
        database.run("INSERT INTO clans (id, name, tag, plainTag, owner) VALUES (1, 'one', 'one', 'one', ?1)",
                     game.player.id);
        database.run("INSERT INTO clanMembers (account, clan, joined) VALUES (?1, 1, 1)", game.player.id);
    }
    EXPECT_EQ(nameIn("second"), "[ONE]Ann");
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

// One of each kind, with coins and with real money.
struct Purchase {
    HttpMethod method;
    int code;
    protocol::Fields fields;
};
const Purchase purchases[] = {
    {HttpMethod::post, 6, {{"itemnum", "1"}, {"itemscount", "2"}}},
    {HttpMethod::get, 27, {{"weaponnum", "3"}, {"tarif", "2"}}},
    {HttpMethod::post, 700, {{"weapon", "3"}, {"q", "1"}}},
    {HttpMethod::post, 701, {{"weaponId", "3"}, {"index", "0"}}},
    {HttpMethod::get, 14, {{"typebullets", "3"}, {"tarif", "0"}}},
    {HttpMethod::get, 28, {{"specitemnum", "0"}, {"tarif", "0"}}},
    {HttpMethod::get, 23, {{"vipnum", "1"}}},
    {HttpMethod::get, 10, {{"skinnum", "1"}}},
    {HttpMethod::get, 30, {{"clothesnum", "1"}}},
    {HttpMethod::get, 9, {{"paramnum", "0"}}},
    {HttpMethod::post, 36, {{"itemCode", "w17"}, {"needLevel", "10"}}},
    {HttpMethod::post, 1102, {{"product", "300.gold.coins"}}},
    {HttpMethod::post, 1102, {{"product", "2.pack"}}},
    {HttpMethod::post, 1102, {{"product", "0.vip"}}},
};

// Everything that an account owns, as its next login tells it; rents end in hours from now.
std::string belongings(const Json& login) {
    using namespace protocol::record;
    const auto now = login["t"].as<int64_t>();
    auto hours = [&](int64_t end) { return std::to_string(end > 0 ? (end - now + 1800) / 3600 : 0); };
    std::string text = login["r"][money].text() + " " + login["r"][items].text() + " " + login["r"][payments].text() +
                       " vip " + hours(login["r"][vipEnd].as<int64_t>());
    for (const auto& [request, list] : login["owned"].members()) {
        const std::string rented = list.text();
        text += " " + request + ": " + (request == "28" ? hours(std::stoll(rented.substr(0, rented.find(';')))) : rented);
    }
    return text + " " + login["wpu"].write() + login["unlock"].write();
}

// Buys one of each while the server is killed at any moment, and started again. A buyer without an answer asks again.
void buyWhileItIsKilled(int kills) {
    ServerProcess server({"--trial-shop"});
    std::mt19937 random(std::random_device{}());
    std::string expected;
    int64_t usual = 0;    // milliseconds that all of it takes
    for (int i = 0, killed = 0; killed < kills; ++i) {
        Game game(server);
        game.login();
        server.command("set " + game.player.uid + " money 20000");
        server.command("set " + game.player.uid + " level 5");
        const int64_t begin = milliseconds();
        const int64_t end = i == 0 ? begin + 1'000'000 : begin + std::uniform_int_distribution<int64_t>(0, usual)(random);
        bool isKilled = false;
        for (const Purchase& purchase : purchases) {
            const std::string key = protocol::newKey();
            Transfer sent = game.start(game.player.form(purchase.code, purchase.fields), key, purchase.method);
            while (!sent.ok()) {
                game.http.poll(0.001f);
                if (milliseconds() >= end && !isKilled) {
                    server.kill();
                    server.restart();
                    isKilled = true;
                }
                if (sent.finished() && !sent.ok())
                    sent = game.start(game.player.form(purchase.code, purchase.fields), key, purchase.method);
            }
        }
        if (i == 0) usual = milliseconds() - begin;
        const std::string got = belongings(game.player.readLogin(game.send(game.player.loginForm())));
        if (i == 0) expected = got;
        ASSERT_EQ(got, expected) << "after kill " << killed;
        killed += isKilled;
    }
}

}

TEST(Server, NothingPaidIsLostOrPaidTwiceWhenItIsKilled) { buyWhileItIsKilled(10); }
TEST(ServerLong, NothingPaidIsLostOrPaidTwiceWhenItIsKilledAHundredTimes) { buyWhileItIsKilled(100); }
