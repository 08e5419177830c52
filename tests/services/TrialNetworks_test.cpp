/*
 * Plays visitors from vk, ok, mm and fb against TrialNetworks and the game server behind it. The
 * helper ask hands a request straight to networks.answer and parses the reply as JSON; visitor
 * uses it to make a Player with the uid and secret of that network, and login then shows whether
 * the server accepts him. The tests go through logins, an account in an older data file, prices,
 * orders and signed calls.
 */
#include "services/networks/TrialNetworks.h"

#include "tests/services/GameServerTest.h"

using namespace tess;

namespace {

class TrialNetworksTest : public GameServerTest {
protected:
    Json ask(const std::string& path, const std::string& query, const std::string& body = "") {
        return Json::parse(networks.answer({path, query, body, "http://here"}).text);
    }
    // As the game does it in the page of that network.
    Player visitor(const std::string& network, const std::string& number) {
        const Json start = ask(network + "/start", "user=" + number);
        Player player;
        // On vk the uid is the bare number, such as 5; elsewhere the network stands in front, as
        // in ok@5.
        player.uid = network == "vk" ? number : network + "@" + number;
        for (const char* proof : {"auth_key", "auth_sig", "secret"})
            if (const Json* found = start.find(proof)) player.secret = found->text();
        return player;
    }

    TrialNetworks networks{server};
};

}

TEST_F(TrialNetworksTest, OnlyWhoComesFromTheNetworkIsItsPlayer) {
    for (const char* network : {"vk", "ok", "mm", "fb"}) {
        SCOPED_TRACE(network);
        Player player = visitor(network, "5"), again = visitor(network, "5"), other = visitor(network, "6"),
               stranger = player;
        login(player);
        login(again);
        EXPECT_EQ(player.id, again.id);
        // The uid of user 5 with the secret of user 6: a proof the network did give out, but for
        // somebody else.
        stranger.secret = other.secret;
        EXPECT_THROW(login(stranger), std::runtime_error);
        stranger.secret.clear();
        EXPECT_THROW(login(stranger), std::runtime_error);
    }
    login(ann);    // guests as before
    // User 5 came twice under one uid and user 6 never logged in, so ok has a single player.
    EXPECT_EQ(server.playersOf("ok").size(), 1u);
}

TEST_F(TrialNetworksTest, AnOlderAccountOfVkIsFoundByItsBareNumber) {
    Player player = visitor("vk", "7000001");
    login(player);
    Database file(this->file);
    // Takes the file back to an older state before newer opens it: the uid becomes vk@7000001, the
    // column named goes and the version is set to 13.
    file.run("UPDATE accounts SET uid = 'vk@' || uid WHERE id = ?1", player.id);
    file.runAll("ALTER TABLE accounts DROP COLUMN named; PRAGMA user_version = 13");
    GameServer newer(this->file, Catalogue::ofFile(TESSORA_BINARIES "/content/server.json"));
    // Kept aside because readLogin overwrites id.
    const int64_t before = player.id;
    login(player);
    EXPECT_EQ(player.id, before);
}

TEST_F(TrialNetworksTest, PlayersOfFacebookReadPricesInDollars) {
    constexpr size_t firstPackage = 6;
    // The same package is read on both networks: 29 on ok is 0.29 on fb, and the rest of the text
    // is equal.
    for (const auto& [network, price] : {std::pair("ok", "29;300;0"), {"fb", "0.29;300;0"}}) {
        Player player = visitor(network, "5");
        EXPECT_EQ(login(player)["price"][firstPackage].text(), price);
    }
}

TEST_F(TrialNetworksTest, WhatIsPaidThereIsBookedOnce) {
    Player player = visitor("ok", "5");
    // The balance before any order, against which the last line compares.
    const int money = login(player)["r"][protocol::record::money].as<int>();
    const std::string token = ask("ok/start", "user=5")["session_key"].text();
    for (const char* what : {"29", "gold300"})
        EXPECT_TRUE(ask("ok/order", "", "token=" + token + "&what=" + what).as<bool>());
    // Items that cannot be bought are answered with false, whereas the altered token below throws
    // BadRequest.
    for (const char* what : {"28", "item999", "vip7", "-1"})
        EXPECT_FALSE(ask("ok/order", "", "token=" + token + "&what=" + what).as<bool>());
    EXPECT_THROW(ask("ok/order", "", "token=6" + token.substr(1) + "&what=29"), BadRequest);
    EXPECT_TRUE(server.sell("ok@5", "one", "29"));
    server.sell("ok@5", "one", "29");
    EXPECT_EQ(login(player)["r"][protocol::record::money].as<int>(), money + 4 * 300);
}

TEST_F(TrialNetworksTest, CallsThatAreSignedWronglyAreRefused) {
    const Json start = ask("ok/start", "user=5");
    const std::string call =
        "application_key=TESSORA&format=XML&method=friends.getAppUsers&session_key=" + start["session_key"].text();
    // The same names and values as in call, sorted by name as Player::form does it. The key is
    // session_secret_key, which the call itself does not carry.
    protocol::Fields fields = {{"application_key", "TESSORA"},
                               {"format", "XML"},
                               {"method", "friends.getAppUsers"},
                               {"session_key", start["session_key"].text()}};
    const std::string signature = protocol::signature(fields, start["session_secret_key"].text());
    // Goes to answer directly, since ask would try to parse the XML as JSON.
    EXPECT_EQ(networks.answer({"ok/fb.do", call + "&sig=" + signature, "", ""}).text.substr(0, 5), "<?xml");
    EXPECT_THROW(networks.answer({"ok/fb.do", call + "&sig=" + md5("else"), "", ""}), BadRequest);
}
