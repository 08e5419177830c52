/*
 * Lets clients meet in a room over real connections to a relay on this machine, some through a
 * Proxy that delays, slows, cuts or silences the traffic. The helper enter connects a player and
 * puts it into the room, and waitUntil dispatches for all players and runs frames while real time
 * passes. What a player was told is collected as text, which take returns and clears, so tests
 * call it once before the part they want to see alone.
 */
#include "engine/base/Log.h"
#include "engine/net/Patience.h"
#include "tests/net/Proxy.h"
#include "tests/net/RelayServer.h"
#include "tests/net/TestPlayer.h"
#include "tests/net/certificate.h"
#include "tests/scene/SceneTest.h"

#include <gmock/gmock.h>
#include <unistd.h>

using namespace tess;
using testing::HasSubstr;

namespace {

// Clients that meet over real connections, some of them through a bad network.
class NetworkTest : public SceneTest {
protected:
    NetworkTest() { setLogEcho(LogEcho::nothing); }

    TestPlayer& enter(const std::string& name, uint16_t port) {
        // Numbers follow the order of entry: the first player is 1 and its objects begin at 1001,
        // the second is 2 and begins at 2001.
        auto& player = *players.emplace_back(std::make_unique<TestPlayer>(name, static_cast<int>(players.size()) + 1));
        player.realtime.address.url = "ws://127.0.0.1:" + std::to_string(port) + "/realtime";
        player.realtime.connect("1");
        EXPECT_TRUE(waitUntil([&] { return player.realtime.connected(); }));
        player.realtime.joinOrCreateRoom("room", {});
        EXPECT_TRUE(waitUntil([&] { return player.realtime.room(); }));
        return player;
    }

    // Frames for all until it is so.
    bool waitUntil(const auto& done, double seconds = 3) {
        // Measures real time, because the relay and the proxy do not follow the scene's frames.
        // The condition is asked after a dispatch and a frame, so at least one round passes even
        // if it already holds.
        for (double end = steadyTime() + seconds; steadyTime() < end;) {
            for (auto& player : players) player->realtime.dispatch();
            frame(0.002);
            if (done()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return false;
    }
    void wait(double seconds) {
        waitUntil([] { return false; }, seconds);
    }

    RelayServer server;
    // Needs the server's port, so it is declared after the server. The players come last and are
    // therefore destroyed first, while both still run.
    Proxy proxy{server.port()};
    std::vector<std::unique_ptr<TestPlayer>> players;
};

using NetworkTestLong = NetworkTest;

}

TEST_F(NetworkTest, ACutConnectionIsMendedWithoutALoss) {
    TestPlayer& ann = enter("ann", server.port());
    TestPlayer& bob = enter("bob", proxy.port());
    bob.create()->get<NetworkView>()->call("_Say", To::allBuffered, "kept", int16_t(1));
    ann.create();
    EXPECT_TRUE(waitUntil([&] { return ann.puppet(2001) && bob.puppet(1001); }));

    bob.take();
    ann.take();
    bob.whenDisconnected = [&] { EXPECT_TRUE(bob.realtime.reconnectAndRejoin()); };
    // Refusing comes before the cut, or the first try to reconnect could get through.
    proxy.refuse(true);
    proxy.cut();
    wait(1.2);
    EXPECT_EQ(bob.take(), "failed 2; disconnected; ") << "the tries after the first are not told";
    EXPECT_EQ(bob.objects(), "");
    proxy.refuse(false);
    EXPECT_TRUE(waitUntil([&] { return bob.puppet(2001); }));
    EXPECT_EQ(bob.take(), "connected; joined; ");
    // Bob comes back as the same player with the same objects, and Ann, as the next lines check,
    // was told nothing of the break.
    EXPECT_EQ(bob.realtime.player().number(), 2);
    EXPECT_EQ(bob.objects(), "1001 2001 ");
    EXPECT_EQ(ann.take(), "");
    EXPECT_THAT(ann.puppet(2001)->heard, HasSubstr("kept"));

    bob.realtime.leaveRoom();
    EXPECT_TRUE(waitUntil([&] { return !ann.puppet(2001); })) << "an explicit leave takes the objects at once";
}

TEST_F(NetworkTest, TheClockIsSharedOverASlowLink) {
    TestPlayer& ann = enter("ann", server.port());
    // Set before Bob enters, so his clock is matched to the relay's over the slow link from the
    // start.
    proxy.setDelay(0.1);
    TestPlayer& bob = enter("bob", proxy.port());
    EXPECT_NEAR(ann.realtime.time(), bob.realtime.time(), 0.05);
    // 0.1 s each way makes at least 200 ms there and back. A clock that left the delay out would
    // be about 0.1 s off, twice what is allowed above.
    EXPECT_GE(bob.realtime.roundTrip(), 200);
    EXPECT_LT(ann.realtime.roundTrip(), 100);
}

TEST_F(NetworkTest, AnAddressThatNobodyAnswersFailsOnce) {
    TestPlayer& ann = *players.emplace_back(std::make_unique<TestPlayer>("ann", 1));
    ann.realtime.address.url = "ws://127.0.0.1:9/realtime";
    ann.realtime.connect("1");
    EXPECT_STREQ(ann.realtime.stateName(), "connecting");
    wait(0.5);
    EXPECT_EQ(ann.take(), "failed 1; disconnected; ");
    EXPECT_STREQ(ann.realtime.stateName(), "disconnected");
    // These are refused by an exception before any try, and the state stays as it was. Plain ws is
    // accepted for this machine above, but not for another host.
    for (const char* url : {"http://127.0.0.1", "ws://example.org/realtime", "ws://", ""}) {
        ann.realtime.address.url = url;
        EXPECT_THROW(ann.realtime.connect("1"), std::invalid_argument) << url;
        EXPECT_STREQ(ann.realtime.stateName(), "disconnected");
    }
}

TEST_F(NetworkTest, AnEncryptedConnectionNeedsACertificateThatIsTrusted) {
    auto folder = std::filesystem::temp_directory_path() / ("tessora " + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    FrontOptions options;
    options.certificate = folder / "certificate.pem";
    options.key = folder / "key.pem";
    makeCertificate(options.certificate, options.key);
    RelayServer encrypted(options);
    TestPlayer& ann = *players.emplace_back(std::make_unique<TestPlayer>("ann", 1));
    // Tries one connection to its outcome, ends it and returns what the player was told. The
    // server's own certificate serves as the list of trusted ones; an empty path leaves it out.
    auto result = [&](const char* host, bool trusted) {
        ann.realtime.address.url = "wss://" + std::string(host) + ":" + std::to_string(encrypted.port()) + "/realtime";
        ann.realtime.address.certificates = trusted ? options.certificate.string() : "";
        ann.realtime.connect("1");
        EXPECT_TRUE(waitUntil([&] { return ann.realtime.state() != Realtime::State::connecting; }));
        ann.realtime.disconnect();
        wait(0.05);
        return ann.take();
    };
    EXPECT_EQ(result("localhost", true), "connected; disconnected; ");
    EXPECT_EQ(result("localhost", false), "failed 1; disconnected; ");
    EXPECT_EQ(result("127.0.0.1", true), "failed 1; disconnected; ") << "a certificate for another name";

    HttpClient client;
    // This client is not given the certificate, so it must fail too. serverIsUntrusted tells this
    // from a server that is merely away, and the short patience ends the tries soon.
    Transfer request = client.get("https://localhost:" + std::to_string(encrypted.port()),
                                  {.headers = {{"Idempotency-Key", "1"}}, .limits = {.connect = 0.1f}});
    while (!request.finished()) client.poll(0.05f);
    EXPECT_EQ(request.failure(), Transfer::Failure::noAnswer);
    EXPECT_TRUE(serverIsUntrusted) << request.error();
    std::filesystem::remove_all(folder);
}

// One link falls silent without closing, while another client loads for longer than silence is allowed.
TEST_F(NetworkTestLong, ASlowLinkShowsWhatIsNew) {
    proxy.setRate(20'000);
    TestPlayer& ann = enter("ann", server.port());
    TestPlayer& bob = enter("bob", proxy.port());
    std::vector<Ref<Puppet>> crowd;
    for (int i = 0; i < 400; ++i) crowd.push_back(ann.create());    // more than twice of what the link can take
    // Lets the link fall behind before the poses change.
    wait(6);
    for (const Ref<Puppet>& puppet : crowd) puppet->pose = 7;
    double since = steadyTime();
    EXPECT_TRUE(waitUntil([&] { return bob.puppet(1200) && bob.puppet(1200)->pose == 7; }, 20));
    // The new pose has to arrive within 3 s although the link cannot carry everything, so it must
    // not wait behind all the older states.
    EXPECT_LT(steadyTime() - since, 3);
}

TEST_F(NetworkTestLong, SilenceIsNoticedAndALongLoadIsNone) {
    TestPlayer& ann = enter("ann", server.port());
    TestPlayer& bob = enter("bob", proxy.port());
    bob.create();
    EXPECT_TRUE(waitUntil([&] { return ann.puppet(2001); }));
    // From here Ann's messages are held back, and the loops below dispatch only for Bob, as if she
    // were busy loading.
    ann.realtime.queueRunning = false;
    bob.take();
    bob.whenDisconnected = [&] { EXPECT_TRUE(bob.realtime.reconnectAndRejoin()); };
    // The connection stays open but nothing passes, so Bob can notice the break only by the
    // missing traffic, which is expected after 4 to 8 s.
    proxy.silence();
    double start = steadyTime();
    while (bob.realtime.connected() && steadyTime() < start + 10) bob.realtime.dispatch();
    EXPECT_NEAR(steadyTime() - start, 6, 2);
    EXPECT_EQ(bob.take(), "failed 3; disconnected; ");
    while (!bob.realtime.room() && steadyTime() < start + 12) bob.realtime.dispatch();
    EXPECT_EQ(bob.take(), "connected; joined; ");
    bob.realtime.room()->set({{"bot@2001", 1}});    // of his own object
    bob.realtime.room()->set({{"bot@2001", 2}});
    wait(0.5);
    // Clears what Ann was told before, so that only the messages held back show up after the next
    // dispatch.
    ann.take();
    ann.realtime.queueRunning = true;
    ann.realtime.dispatch();
    // Both changes arrive, in their order; the later one does not replace the earlier.
    EXPECT_EQ(ann.take(), "room[bot@2001: 1]; room[bot@2001: 2]; ");
    EXPECT_TRUE(ann.realtime.connected());
}
