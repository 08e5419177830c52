#include "engine/base/Log.h"
#include "services/gameserver/GameServer.h"
#include "tests/services/Player.h"

#include <gmock/gmock.h>

using namespace tess;
using testing::EndsWith;
using testing::StartsWith;

namespace {

class GameServerTest : public testing::Test {
protected:
    GameServerTest() { setLogEcho(LogEcho::nothing); }
    ~GameServerTest() override { std::filesystem::remove_all(folder_); }

    std::string send(const Player& player, const Form& form, const std::string& key = protocol::newKey(),
                     HttpMethod method = HttpMethod::post) {
        return server.answer({method, form.encoded(), key, player.token}).text;
    }
    std::string send(const Player& player, int code, const protocol::Fields& fields) {
        return send(player, player.form(code, fields));
    }
    Json login(Player& player) { return player.readLogin(send(player, player.loginForm())); }
    // Balance and item counts, as the next login tells them.
    std::string state(Player& player) {
        Json record = login(player)["r"];
        return record[protocol::record::money].text() + " " + record[protocol::record::items].text();
    }

private:
    std::filesystem::path folder_ = [] {
        auto folder = std::filesystem::temp_directory_path() / ("tessora " + protocol::newKey());
        std::filesystem::create_directory(folder);
        return folder;
    }();

protected:
    GameServer server{folder_ / "accounts.db"};
    Player ann, bob;
};

const Form oneGrenade(const Player& player) { return player.form(6, {{"itemnum", "1"}, {"itemscount", "1"}}); }

}

TEST_F(GameServerTest, AGuestKeepsHisAccountByHisSecret) {
    Json first = login(ann);
    EXPECT_EQ(first["r"].size(), protocol::record::size);
    EXPECT_EQ(first["r"][protocol::record::money].as<int>(), 500);
    EXPECT_EQ(first["f"].text(), "1");
    int64_t id = ann.id;
    EXPECT_EQ(login(ann)["f"].text(), "0");
    EXPECT_EQ(ann.id, id);

    Player thief = ann;
    thief.secret = bob.secret;
    EXPECT_EQ(send(thief, thief.loginForm()), "error");
    for (const char* uid : {"", "mob@", "gpg@1234", "mob@0123456789ABCDEF0123456789ABCDEF"}) {
        Player other;
        other.uid = uid;
        EXPECT_EQ(send(other, other.loginForm()), "error") << uid;
    }
}

TEST_F(GameServerTest, OnlyTheTokenOfALoginOpensAnAccount) {
    login(ann);
    login(bob);
    Player stranger = ann, half = ann;
    stranger.token = std::to_string(ann.id) + bob.token.substr(bob.token.find('.'));
    half.token.pop_back();
    for (const Player& player : {stranger, half, Player()}) EXPECT_EQ(send(player, oneGrenade(player)), "error");

    Player liar = bob;    // names another account than his own
    liar.id = ann.id;
    EXPECT_THAT(send(liar, oneGrenade(liar)), StartsWith("0^0^470^0^2;4;"));
    EXPECT_THAT(state(ann), StartsWith("500 2;3;"));
}

TEST_F(GameServerTest, ARequestThatComesAgainIsPaidOnce) {
    std::string key = protocol::newKey();
    const Form login = ann.loginForm();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ann.readLogin(send(ann, login, key))["f"].text(), "1");

    key = protocol::newKey();
    std::string answer = send(ann, oneGrenade(ann), key);
    EXPECT_EQ(send(ann, oneGrenade(ann), key), answer);
    EXPECT_THAT(state(ann), StartsWith("470 2;4;"));
    send(ann, oneGrenade(ann));
    EXPECT_THAT(state(ann), StartsWith("440 2;5;"));
    EXPECT_EQ(send(ann, ann.form(12, {{"newname", "Ann"}}), key), "error");
    EXPECT_EQ(send(ann, oneGrenade(ann), ""), "error");
}

TEST_F(GameServerTest, PricesAndBoundsAreTheServersOwn) {
    login(ann);
    struct Case {
        protocol::Fields fields;
        std::string answer, state;
    };
    for (const Case& one : {Case{{{"itemnum", "1"}, {"itemscount", "16"}}, "0^0^20^0^2;19;", "20 2;19;"},
                            {{{"itemnum", "1"}, {"itemscount", "1"}}, "1^0^20^0^2;19;", "20 2;19;"},
                            {{{"itemnum", "1"}, {"itemscount", "-1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "17"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "26"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "-1"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"give", "i0;5"}}, "1", "20 7;19;"},
                            {{{"give", "0;1"}}, "0", "20 7;19;"},
                            {{{"give", "i1;1"}}, "0", "20 7;19;"},
                            {{{"give", ""}}, "0", "20 7;19;"},
                            {{{"gold", "100"}}, "1", "120 7;19;"},
                            {{{"gold", "-100"}}, "0", "120 7;19;"},
                            {{{"gold", "4901"}}, "0", "120 7;19;"}}) {
        EXPECT_THAT(send(ann, 6, one.fields), StartsWith(one.answer));
        EXPECT_THAT(state(ann), StartsWith(one.state)) << one.fields[0].second;
    }
    EXPECT_EQ(send(ann, 9999, {}), "0");
}

TEST_F(GameServerTest, ANameIsCleanAndBelongsToOne) {
    login(ann);
    login(bob);
    EXPECT_EQ(send(ann, 12, {{"newname", "Аня Ann"}}), "1;Аня Ann");
    EXPECT_EQ(send(ann, 12, {{"newname", "аня ANN"}}), "1;аня ANN");
    for (const char* name : {"Аня Ann", "", "Al", "a;b", "[ff]x", "a  b", " ab", "1^2^", "a\nbc", "123456789012345678901"})
        EXPECT_EQ(send(bob, 12, {{"newname", name}}), "0") << name;
}

TEST_F(GameServerTest, BannedPlayersAndOldGamesAreSentAway) {
    login(ann);
    login(bob);
    server.ban(ann.uid);
    EXPECT_EQ(send(ann, oneGrenade(ann)), "ban");
    EXPECT_EQ(send(ann, ann.loginForm()), "ban");
    EXPECT_EQ(send(bob, bob.form(32), protocol::newKey(), HttpMethod::get), "1");
    server.setLeastBuild(325);
    EXPECT_EQ(send(bob, bob.loginForm()), "error:v");
}

TEST_F(GameServerTest, TestsSetFields) {
    login(ann);
    server.set(ann.uid, "money", "7");
    server.set(std::to_string(ann.id), "i2", "4");
    EXPECT_THAT(state(ann), StartsWith("7 2;3;4;"));
    server.set(ann.uid, "name", "");
    EXPECT_THROW(server.set("nobody", "money", "1"), std::invalid_argument);
    EXPECT_THROW(server.set(ann.uid, "secret", "1"), std::invalid_argument);
    EXPECT_THROW(server.set(ann.uid, "", "1"), std::invalid_argument);
}
