#include "tests/services/GameServerTest.h"

#include <gmock/gmock.h>

using namespace tess;
using testing::HasSubstr;
using testing::Not;

namespace {

// Three players, of whom two have what it takes to found a clan.
class PeopleTest : public GameServerTest {
protected:
    PeopleTest() {
        for (Player* player : {&ann, &bob, &cid}) {
            login(*player);
            server.set(player->uid, "money", "6000");
            server.set(player->uid, "level", player == &cid ? "6" : "15");
        }
    }
    Json ask(const Player& player, int code, const protocol::Fields& fields) {
        return Json::parse(send(player, code, fields));
    }
    std::string friends(const Player& player) { return send(player, 905, {}); }
    std::string entry(char relation, const Player& player) {
        return relation + player.uid + "^" + std::to_string(player.id);
    }
    int found(const Player& player, const std::string& tag) {
        const Json answer = ask(player, 831, {{"name", "The " + tag}, {"sname", tag}, {"home", "https://example.org/clan"}});
        return answer["r"].as<int>() ? answer["cid"].as<int>() : 0;
    }
    std::string id(const Player& player) { return std::to_string(player.id); }

    Player cid;
};

}

TEST_F(PeopleTest, BecomeFriendsWhenBothWantIt) {
    EXPECT_EQ(send(ann, 907, {{"oid", id(bob)}}), "3");
    EXPECT_EQ(friends(ann), entry('3', bob));
    EXPECT_EQ(friends(bob), entry('0', ann));
    EXPECT_EQ(send(cid, 907, {{"oid", id(bob)}, {"type", "1"}}), "2") << "bob has not asked him";
    EXPECT_EQ(send(bob, 907, {{"oid", id(ann)}, {"type", "1"}}), "1");
    EXPECT_EQ(friends(ann), entry('1', bob));
    EXPECT_THAT(send(ann, 906, {{"ids", id(bob)}}), HasSubstr("Player " + id(bob)));
    EXPECT_EQ(friends(cid), "");
    EXPECT_EQ(send(ann, 907, {{"oid", id(bob)}, {"type", "2"}}), "2");
    EXPECT_EQ(friends(bob), "");
    for (const std::string& nobody : {id(ann), std::string("999"), std::string("-1")})
        EXPECT_EQ(send(ann, 907, {{"oid", nobody}}), "2");
    send(ann, 907, {{"oid", id(cid)}});
    EXPECT_EQ(send(cid, 907, {{"oid", id(ann)}}), "1") << "he was asked before he asked";
}

TEST_F(PeopleTest, AClanIsLedByItsOwner) {
    EXPECT_EQ(found(cid, "CID"), 0) << "his level is too low";
    const int clan = found(ann, "ANN");
    ASSERT_GT(clan, 0);
    EXPECT_EQ(login(ann)["clan"]["sname"].text(), "ANN");
    EXPECT_LE(found(bob, "FACADE"), 0) << "this tag would be a colour";
    EXPECT_EQ(login(ann)["r"][protocol::record::money].as<int>(), 1000);
    for (const auto& [name, tag, home, why] : {std::tuple("Bobs", "ann", "", "taken"),
                                               {"<Bobs>", "BOB", "", "name"},
                                               {"Bobs", "B B", "", "tag"},
                                               {"Bobs", "BOB", "javascript:alert(1)", "link"},
                                               {"Bobs", "BOB", "https://a b", "link"},
                                               {"Bobs", "BOB", "https://x\"y", "link"}})
        EXPECT_EQ(ask(bob, 831, {{"name", name}, {"sname", tag}, {"home", home}})["why"].text(), why) << name << tag << home;

    const std::string number = std::to_string(clan);
    EXPECT_EQ(ask(cid, 835, {{"cid", number}})["r"].as<int>(), 1);
    EXPECT_EQ(ask(bob, 833, {{"other", id(cid)}, {"t", "1"}})["r"].as<int>(), 0) << "he doesn't own it";
    EXPECT_EQ(ask(ann, 832, {})["items"][0]["player"].as<int>(), cid.id);
    EXPECT_EQ(ask(ann, 833, {{"other", id(bob)}, {"t", "1"}})["why"].text(), "order") << "he hasn't asked";
    ask(ann, 833, {{"other", id(cid)}, {"t", "1"}});
    EXPECT_EQ(ask(cid, 832, {})["members"].size(), 2);
    ask(ann, 833, {{"other", id(cid)}, {"t", "2"}});
    EXPECT_FALSE(ask(cid, 830, {{"d", "0"}}).has("info")) << "she has put him out";
    ask(cid, 835, {{"cid", number}});
    ask(ann, 833, {{"other", id(cid)}, {"t", "1"}});
    ask(cid, 837, {{"clan", number}});
    ask(cid, 834, {{"name", "Mine now"}, {"sname", "CID"}, {"clan", number}, {"home", ""}});
    EXPECT_EQ(ask(bob, 830, {{"d", "0"}})["items"][0]["name"].text(), "The ANN");

    ask(ann, 836, {{"cid", number}});
    EXPECT_EQ(ask(cid, 832, {})["info"]["owner"].as<int>(), cid.id) << "a clan is never without an owner";
    ask(cid, 837, {{"clan", number}});
    EXPECT_EQ(ask(bob, 830, {{"find", "ann"}})["items"].size(), 0);

    EXPECT_GT(found(bob, "ВОЛКИ"), 0);
    EXPECT_EQ(ask(ann, 830, {{"find", "волк"}})["items"].size(), 1) << "in any case";
}

TEST_F(PeopleTest, TheClanOfABannedOwnerPassesToAnotherMember) {
    const std::string clan = std::to_string(found(ann, "ANN"));
    for (const Player* player : {&bob, &cid}) {
        ask(*player, 835, {{"cid", clan}});
        ask(ann, 833, {{"other", id(*player)}, {"t", "1"}});
    }
    server.ban(bob.uid);
    EXPECT_EQ(ask(cid, 832, {})["info"]["owner"].as<int>(), ann.id) << "he led nobody";
    server.ban(ann.uid);
    EXPECT_EQ(ask(cid, 832, {})["info"]["owner"].as<int>(), cid.id) << "bob joined first, but is banned, too";
}

TEST_F(PeopleTest, AClanWarCountsOnceWhenBothSidesTellTheSame) {
    const int first = found(ann, "ANN"), second = found(bob, "BOB");
    const protocol::Fields end{{"c0", std::to_string(first)}, {"c1", std::to_string(second)}, {"s0", "5"}, {"s1", "3"}};
    auto wins = [&](Player& player) { return login(player)["clan"]["wins"].as<int>(); };
    int64_t seconds = 3;
    server.meetings = [&](int64_t) { return std::vector<Meeting>{{"9room", {{ann.id, seconds}, {bob.id, seconds}}}}; };
    for (Player* player : {&ann, &bob}) ask(*player, 837, end);
    EXPECT_EQ(wins(ann), 0) << "nobody kills that fast";
    seconds = 60;
    ask(cid, 837, end);
    ask(ann, 837, end);
    ask(ann, 837, end);
    EXPECT_EQ(wins(ann), 0) << "his word alone";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ask(bob, 837, end)["clanid"].as<int>(), first);
    EXPECT_EQ(wins(ann), 1);
    EXPECT_EQ(login(bob)["clan"]["loses"].as<int>(), 1);
    const protocol::Fields other{{"c0", std::to_string(first)}, {"c1", std::to_string(second)}, {"s0", "6"}, {"s1", "3"}};
    for (Player* player : {&ann, &bob}) ask(*player, 837, other);
    EXPECT_EQ(wins(ann), 1) << "the same war with another score";
    server.meetings = {};
    server.passTime(3600);
    for (Player* player : {&ann, &bob}) ask(*player, 837, other);
    EXPECT_EQ(wins(ann), 1) << "a war that nobody has fought";
}

// Ten players fight, and all of the second clan leave after a minute. The others tell the result ten minutes later. It
// counts after a while, unless somebody contradicts.
TEST_F(PeopleTest, AClanThatLeavesAWarStillLosesIt) {
    const int clans[] = {found(ann, "ANN"), found(bob, "BOB")};
    std::array<Player, 8> others;    // four for each clan
    for (size_t i = 0; i < others.size(); ++i) {
        login(others[i]);
        server.set(others[i].uid, "level", "15");
        ask(others[i], 835, {{"cid", std::to_string(clans[i / 4])}});
        ask(i < 4 ? ann : bob, 833, {{"other", id(others[i])}, {"t", "1"}});
    }
    struct Case {
        int fighters;    // of the clan that leaves
        int64_t left;    // seconds since the beginning of the war
        std::vector<const Player*> tellers, deniers;
        int wins;
        bool isDeserted = false;    // one of the losers gives up his clan in time
    };
    const Player *mate = &others[0], *loser = &others[4];
    const Case cases[] = {{5, 700, {&ann, mate}, {}, 1},       {5, 700, {&ann}, {}, 0},
                          {5, 700, {&ann, &ann}, {}, 0},       {4, 700, {&ann, mate}, {}, 0},
                          {5, 100, {&ann, mate}, {}, 0},       {5, 700, {&ann, mate}, {loser}, 0},
                          {5, 700, {&ann, mate, &bob}, {}, 1}, {5, 700, {&ann, mate}, {}, 1, true}};
    int known = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        Meeting war{"9room " + std::to_string(&c - cases), {{ann.id, c.left}, {bob.id, 60, c.left - 60}}};
        for (size_t i = 0; i < others.size(); ++i) {
            if (i < 4) war.stays.push_back({others[i].id, c.left});
            if (i >= 4 && i < 3 + static_cast<size_t>(c.fighters)) war.stays.push_back({others[i].id, 60, c.left - 60});
        }
        server.meetings = [&](int64_t) { return std::vector{war}; };
        auto tell = [&](const Player& player, const char* score) {
            ask(player, 837,
                {{"c0", std::to_string(clans[0])}, {"c1", std::to_string(clans[1])}, {"s0", score}, {"s1", "3"}});
        };
        if (c.isDeserted) ask(*loser, 836, {{"cid", std::to_string(clans[1])}});
        for (const Player* player : c.tellers) tell(*player, "5");
        for (const Player* player : c.deniers) tell(*player, "2");
        server.passTime(300);
        const int wins = ask(ann, 832, {})["info"]["wins"].as<int>();
        EXPECT_EQ(wins - std::exchange(known, wins), c.wins);
        EXPECT_EQ(ask(bob, 832, {})["info"]["loses"].as<int>(), wins);
        server.passTime(3600);
    }
}

TEST_F(PeopleTest, AListOfClansWaitsForNoPurchaseAndHoldsUpNone) {
    const int first = found(ann, "ANN"), second = found(bob, "BOB");
    Database other(file);
    other.run("INSERT INTO clanWars (room, first, second, firstScore, secondScore, toldBy, account, isSure, time) "
              "VALUES ('9', ?1, ?2, 5, 3, ?1, ?3, 1, 1)",
              first, second, ann.id);
    {
        Database::Transaction purchase(other);
        EXPECT_EQ(ask(ann, 830, {{"d", "0"}})["items"][0]["wins"].as<int>(), 0);
    }
    send(bob, bob.form(32, {}), protocol::newKey(), HttpMethod::get);    // his game tells that it is there
    EXPECT_EQ(ask(ann, 830, {{"d", "0"}})["items"][0]["wins"].as<int>(), 1);
}

TEST_F(PeopleTest, OtherClansSpoilNoWarAndNobodyWinsOneEachMinute) {
    Player dan;
    login(dan);
    for (const Player* player : {&cid, &dan}) {
        server.set(player->uid, "money", "6000");
        server.set(player->uid, "level", "15");
    }
    const int clans[] = {found(ann, "ANN"), found(bob, "BOB"), found(cid, "CID"), found(dan, "DAN")};
    std::string room = "9room";
    server.meetings = [&](int64_t) {
        return std::vector<Meeting>{{room, {{ann.id, 60}, {bob.id, 60}, {cid.id, 60}, {dan.id, 60}}}};
    };
    auto end = [&](const Player& one, const Player& other, int first, int second) {
        for (const Player* player : {&one, &other})
            ask(*player, 837, {{"c0", std::to_string(first)}, {"c1", std::to_string(second)}, {"s0", "1"}, {"s1", "0"}});
    };
    auto wins = [&](Player& player) { return login(player)["clan"]["wins"].as<int>(); };
    end(cid, dan, clans[2], clans[3]);
    end(ann, bob, clans[0], clans[1]);
    EXPECT_EQ(wins(ann), 1);
    for (int i = 0; i < 20; ++i) {
        room += "+";
        end(cid, dan, clans[2], clans[3]);
    }
    EXPECT_EQ(wins(cid), 5) << "there was no time for more wars";
}

TEST_F(PeopleTest, OnlyModeratorsSendOthersAway) {
    std::vector<std::pair<int64_t, bool>> gone;
    server.onDismissal = [&](const Dismissal& who) { gone.emplace_back(who.account, who.fromRoomOnly); };
    for (int code : {1314, 1315}) EXPECT_EQ(send(ann, code, {{"uid", id(bob)}}), "0");
    server.set(ann.uid, "moderType", "1");
    EXPECT_EQ(send(ann, 1315, {{"uid", id(bob)}}), "1");
    EXPECT_EQ(send(cid, 1314, {{"uid", id(bob)}, {"p", "1"}}), "0");
    EXPECT_EQ(send(ann, 1314, {{"uid", id(bob)}}), "1");
    EXPECT_EQ(send(cid, 1314, {{"uid", id(bob)}, {"p", "1"}}), "1");
    EXPECT_EQ(gone, (std::vector<std::pair<int64_t, bool>>{{bob.id, true}, {bob.id, false}}));
    EXPECT_EQ(send(bob, 905, {}), "ban");
}

TEST_F(PeopleTest, TheBestStandFirst) {
    server.set(bob.uid, "experience", "700");
    server.set(cid.uid, "experience", "900");
    const Json best = ask(ann, 201, {{"mode", "xp"}})["data"];
    EXPECT_EQ(best[0]["exp"].as<int>(), 900);
    EXPECT_EQ(best[1]["uid"].text(), bob.uid);
    EXPECT_EQ(best.size(), 3);
}
