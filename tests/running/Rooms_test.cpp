#include "engine/base/Settings.h"
#include "engine/net/HttpClient.h"
#include "game/core/GameType.h"
#include "services/gameserver/Database.h"
#include "tests/net/Proxy.h"
#include "tests/running/Opponent.h"
#include "tests/running/RunningGame.h"
#include "tests/services/Player.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

using namespace tess;
using testing::HasSubstr;

namespace {

// Players who have done the tutorial and are signed in as guests, each in a game of his own, on one server.
class RoomsTestLong : public testing::Test {
protected:
    RunningGame& enter(const std::string& name) {
        std::filesystem::path folder = server.folder / name;
        std::filesystem::create_directories(folder);
        {
            Settings settings(folder / "settings.txt");
            settings.set("tutorial", 99);
            settings.set("socialmenu.sn2", std::string("mob"));
        }
        RunningGame& game = *games.emplace_back(std::make_unique<RunningGame>(
            "Entry", std::vector<std::string>{"--server", serverFor(name), "--settings", folder.string()}));
        game.await("scene", "MainMenu");
        return game;
    }

    // Sides by turns, or as it is said.
    RunningGame& play(const std::string& name, GameType type = GameType::teams, const std::string& side = "") {
        RunningGame& game = enter(name);
        play(game, type, side);
        return game;
    }
    void play(RunningGame& game, GameType type = GameType::teams, const std::string& side = "") {
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType " + std::to_string(static_cast<int>(type)) + " 1 false");
        const bool isAsked = type != GameType::shooter && type != GameType::captureTheFlag;
        if (isAsked) game.click(!side.empty() ? side : games.size() % 2 ? "redJoin" : "blueJoin");
        game.await("get Battle:BattleControllerScript.gameProcess", "1", 60);
    }
    // Sets the score on this client alone, as if the kills had happened.
    static void setScore(RunningGame& game, int team, int score) {
        game.say("set Battle:BattleControllerScript.teamScore[" + std::to_string(team) + "] " + std::to_string(score));
    }
    static std::string own(RunningGame& game) {
        for (int i = 1; i < 5; ++i) {
            const std::string avatar = "Player(copy)[" + std::to_string(i) + "]";
            if (game.ask("get " + avatar + ":PlayerScript.type") == "ok 0") return avatar;
        }
        return "Player(copy)";
    }
    static void put(RunningGame& game, const std::string& place, int yaw = 0, int pitch = 0) {
        const std::string avatar = own(game);
        game.say("call " + avatar + " Teleport " + place);
        game.say("wait 0.3");
        game.say("set " + avatar + ":PlayerScript.rotationX " + std::to_string(yaw));
        game.say("set " + avatar + ":PlayerScript.rotationY " + std::to_string(pitch));
        game.say("wait 0.2");
    }
    // Others take nothing from an avatar that has jumped until it could have walked there.
    static constexpr const char* walk = "wait 5";
    static void hold(RunningGame& game, const std::string& key, float seconds) {
        game.say("press " + key);
        game.say("wait " + std::to_string(seconds));
        game.say("release " + key);
    }
    virtual std::string serverFor(const std::string& /*name*/) { return server.address(""); }
    std::unique_ptr<Opponent> sendOpponent() {
        HttpClient http;
        Player player;
        Transfer login = http.post(server.address(protocol::scriptPath), player.loginForm(),
                                   {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}});
        while (!login.finished()) http.poll(0.05f);
        player.readLogin(login.text());
        auto opponent = std::make_unique<Opponent>("ws" + server.address(protocol::realtimePath).substr(4),
                                                   std::to_string(player.id), player.token);
        EXPECT_TRUE(opponent->enterAnyRoom("1.0m"));
        return opponent;
    }

    ServerProcess server;
    std::vector<std::unique_ptr<RunningGame>> games;
};

const std::string menu = "UI:OnlineManager.";
const std::string battle = "get Battle:BattleControllerScript.";

// The same players, each behind a slow line of his own.
class SlowLinesLong : public RoomsTestLong {
protected:
    std::string serverFor(const std::string& name) override {
        auto& line = lines[name] = std::make_unique<Proxy>(server.port());
        line->setDelay(0.08);
        return line->address();
    }
    static int secondsLeft(RunningGame& game) {
        int minutes = 0, seconds = 0;
        std::sscanf(game.say("get row/timer/time:Label.text").c_str(), "%d:%d", &minutes, &seconds);
        return minutes * 60 + seconds;
    }
    // All have that score, and the same clock.
    static void expectSameBattle(RunningGame& one, RunningGame& other, const std::string& score) {
        for (RunningGame* game : {&one, &other}) game->await(battle + "teamScore", score);
        EXPECT_GT(secondsLeft(one), 0);
        EXPECT_NEAR(secondsLeft(one), secondsLeft(other), 2);
    }

    std::map<std::string, std::unique_ptr<Proxy>> lines;
};

}

TEST_F(SlowLinesLong, WhoeverWasAwayHasTheBattleOfTheOthers) {
    RunningGame &ann = play("ann"), &cid = enter("cid");
    setScore(ann, 1, 3);
    ann.say("wait 10");
    lines["ann"]->silence();    // the relay takes her for the master for some seconds more
    play(cid);
    ann.await(battle + "isReconnecting", "true");
    ann.await(battle + "isReconnecting", "false");
    expectSameBattle(ann, cid, "[0, 3, 0, 0]");

    lines["cid"]->refuse(true);
    lines["cid"]->silence();
    cid.await(battle + "isReconnecting", "true");
    ann.say("wait 2");    // she is the master again
    setScore(ann, 0, 6);
    lines["cid"]->refuse(false);
    cid.await(battle + "isReconnecting", "false");
    expectSameBattle(ann, cid, "[6, 3, 0, 0]");
}

TEST_F(SlowLinesLong, WhoeverLosesTheConnectionWhileEnteringPlaysAfterTheReturn) {
    RunningGame& ann = enter("ann");
    lines["ann"]->setDelay(0.3);
    ann.say("set Profile:GameParamsScript.glory 100");
    ann.say("call UI QuickPlayType 4 1 false");
    ann.await("get start_teams:object.active", "true", 60);
    lines["ann"]->refuse(true);
    lines["ann"]->cut();
    ann.await(battle + "isReconnecting", "true");
    ann.say("wait 0.3");    // until the hub is gone
    ann.click("redJoin");
    lines["ann"]->refuse(false);
    ann.say("until Battle:BattleControllerScript.gameProcess 1 20");

    lines["ann"]->cut();    // before the room has heard of the avatar
    ann.await(battle + "isReconnecting", "true");
    ann.await(battle + "isReconnecting", "false");
    ann.await(battle + "gameProcess", "1");
    ann.await("get " + own(ann) + ":PlayerScript.team", "0");
}

TEST_F(SlowLinesLong, WhoeverWasAwayAtTheEndSeesTheResultOfTheOthers) {
    constexpr GameType type = GameType::captureTheFlag;
    RunningGame &ann = play("ann", type), &bob = play("bob", type);
    for (RunningGame* game : {&ann, &bob}) {
        const int end = std::stoi(game->say(battle + "gameEndTime")) - secondsLeft(*game) + 8;
        game->say("set Battle:BattleControllerScript.gameEndTime " + std::to_string(end));
    }
    lines["bob"]->refuse(true);
    lines["bob"]->cut();
    bob.await(battle + "isReconnecting", "true");
    ann.say("call NetworkObject(copy)[1] ChangeTeamScore 1 0");
    ann.await(battle + "gameProcess", "3");
    lines["bob"]->refuse(false);
    for (RunningGame* game : {&ann, &bob})
        game->await("get dialog_results/column/band/column/title:Label.text", "RED WINS  1 : 0");
}

TEST_F(SlowLinesLong, WhoeverWasAwayWhileTheMapChangedFollowsTheOthers) {
    for (const char* name : {"ann", "bob", "cid"}) {
        RunningGame& game = enter(name);
        for (const char* rule : {"glory 100", "nextMapTime 1", "SecondsToStartNewRound 1"})
            game.say("set Profile:GameParamsScript." + std::string(rule));
        game.say("call UI QuickPlayType 10 2 false");
        game.await(battle + "gameProcess", "1", 60);
    }
    RunningGame &ann = *games[0], &bob = *games[1], &cid = *games[2];
    ann.await("call Battle state", "2", 60);
    const std::string side = bob.say("get " + own(bob) + ":PlayerScript.team");
    lines["bob"]->refuse(true);
    lines["bob"]->silence();
    bob.await(battle + "isReconnecting", "true");
    ann.say("console losewin " + side);
    cid.await("scene", "Depot", 40);
    cid.say("call Battle ExitGame");    // while it loads
    lines["bob"]->refuse(false);
    bob.say("until Profile:GameParamsScript.playerMoney >= 501 20");    // his side has won, so he is paid for the round
    for (RunningGame* game : {&ann, &bob}) {
        game->await("scene", "Depot", 40);
        game->say("set Profile:GameParamsScript.nextMapTime 420");
        game->await(battle + "gameProcess", "1", 40);
        game->await("call Battle state", "2", 60);
    }
    cid.await("scene", "MainMenu");
    EXPECT_EQ(ann.say(battle + "currentNumPlayers"), bob.say(battle + "currentNumPlayers"));
}

TEST_F(SlowLinesLong, ACutLineSavesNobodyFromTheInfection) {
    const std::vector<std::string> names{"ann", "bob", "cid"};
    for (const std::string& name : names) {
        RunningGame& game = enter(name);
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType 10 2 false");
        game.await(battle + "gameProcess", "1", 60);
    }
    for (auto& game : games) game->await("call Battle state", "2", 90);
    const std::string record = ":PlayerScript.";
    size_t human = 0;
    while (human + 1 < games.size() && games[human]->say("get " + own(*games[human]) + record + "team") != "1") ++human;
    RunningGame& bob = *games[human];
    auto avatarOf = [&](RunningGame& game, const std::string& id) {
        for (int i = 1; i < 10; ++i) {
            const std::string avatar = "Player(copy)[" + std::to_string(i) + "]";
            if (game.ask("get " + avatar + record + "onlineId") == "ok " + id) return avatar;
        }
        return "no avatar " + id;
    };
    for (auto& game : games) {    // the round goes on as long as others live
        for (int i = 1; i < 10; ++i) game->ask("set Player(copy)[" + std::to_string(i) + "]" + record + "health 1000000");
    }
    const std::string id = bob.say("get " + own(bob) + record + "onlineId"), idOfBot = std::to_string(std::stoi(id) + 1);
    for (const std::string& caught : {idOfBot, id}) bob.say("call " + avatarOf(bob, caught) + " Die 0 0 false -1 100");
    Proxy& line = *lines[names[human]];
    line.refuse(true);
    line.cut();
    bob.await(battle + "isReconnecting", "true");
    line.refuse(false);
    bob.await(battle + "isReconnecting", "false");
    for (auto& game : games) {
        for (const std::string& caught : {idOfBot, id}) {
            game->await("get " + avatarOf(*game, caught) + record + "team", "0");
            EXPECT_EQ(game->say("get " + avatarOf(*game, caught) + record + "deadTimes"), "1");
        }
    }
}

TEST_F(SlowLinesLong, AHuntWaitsForAHeroWhoseLineIsCut) {
    for (const char* name : {"ann", "bob"}) {
        RunningGame& game = enter(name);
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("set Profile:GameParamsScript.chancToEvent 1 0 100");
        game.say("call UI QuickPlayType 10 2 false");
        game.await(battle + "gameProcess", "1", 60);
    }
    for (int tries = 0; tries < 300 && games[0]->say("get Battle:HideController.iventNum") != "2"; ++tries) {
        games[0]->say("console losewin 0");    // one round in fifty has no hero
        games[0]->say("wait 0.3");
    }
    games[0]->say("wait 1");
    const bool isAnn = games[0]->say("get " + own(*games[0]) + ":PlayerScript.team") == "1";
    RunningGame &hero = *games[isAnn ? 0 : 1], &zombie = *games[isAnn ? 1 : 0];
    zombie.await("get boss:object.active", "true");    // everybody sees how he is
    hero.say("set " + own(hero) + ":PlayerScript.health 1000000");
    lines[isAnn ? "ann" : "bob"]->silence();
    hero.await(battle + "isReconnecting", "true");
    hero.await(battle + "isReconnecting", "false");
    zombie.await("get boss:object.active", "true");
    EXPECT_EQ(zombie.say("call Battle state"), "2");
}

TEST_F(SlowLinesLong, WhoeverIsAwayWhenARoundBeginsPlaysIt) {
    const std::string mine = "Player(copy)[", life = "]:PlayerScript.";
    for (const char* name : {"ann", "bob"}) {
        RunningGame& game = enter(name);
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType 10 2 false");
        game.await(battle + "gameProcess", "1", 60);
    }
    RunningGame &ann = *games[0], &bob = *games[1];
    ann.await("call Battle state", "2", 90);
    for (auto& game : games) {    // all humans die, so the round ends
        for (int i = 1; i <= 6; ++i) game->ask("call " + mine + std::to_string(i) + "] Die 0 0 false -1 100");
    }
    bob.await(battle + "gameProcess", "2", 30);
    bob.say("wait 7");
    lines["bob"]->refuse(true);
    lines["bob"]->cut();
    ann.await(battle + "gameProcess", "1", 30);
    lines["bob"]->refuse(false);
    bob.await(battle + "isReconnecting", "false");
    for (auto& game : games) {
        for (int i = 1; i <= 6; ++i) game->await("get " + mine + std::to_string(i) + life + "dead", "false", 5);
    }
}

TEST_F(SlowLinesLong, SixAgreeOnEachRoundOfAnInfection) {
    std::vector<std::string> accounts;
    for (const char* name : {"ann", "bob", "cid", "dan", "eve", "fay"}) {
        RunningGame& game = enter(name);
        accounts.push_back(game.say("get Profile:GameParamsScript.playerId"));
        game.say("set Profile:GameParamsScript.glory 100");
    }
    auto all = [&](const std::string& question, const std::string& answer, int seconds) {
        for (auto& game : games) game->await(question, answer, seconds);
    };
    // The first two of the room follow each other.
    int changes = 0;
    auto changeMasters = [&] {
        const size_t master = changes++ % 2;
        lines[master == 0 ? "ann" : "bob"]->silence();
        games[master]->await(battle + "isReconnecting", "true");
        games[master]->await(battle + "isReconnecting", "false");
    };
    // Somebody may be caught while they are asked.
    auto expectSameSides = [&] {
        auto sides = [](RunningGame& game) {
            std::map<std::string, std::string> known;
            for (int i = 1; i <= 18; ++i) {
                const std::string avatar = "get Player(copy)[" + std::to_string(i) + "]:PlayerScript.";
                if (const std::string id = game.ask(avatar + "onlineId"); id.starts_with("ok"))
                    known[id] = game.ask(avatar + "team");
            }
            return known;
        };
        std::vector<std::map<std::string, std::string>> known(games.size());
        auto agree = [&] {
            std::ranges::transform(games, known.begin(), [&](auto& game) { return sides(*game); });
            return known.front().size() > 6 && std::ranges::count(known, known.front()) == static_cast<long>(known.size());
        };
        for (int tries = 0; tries < 10 && !agree(); ++tries) continue;
        for (const auto& ofOne : known) EXPECT_EQ(ofOne, known.front());
    };
    auto endRound = [&](const std::string& winner) {
        for (auto& game : games) game->say("console losewin " + winner);    // the master does it
        RunningGame& fay = *games.back();
        for (int tries = 0; tries < 100 && fay.say("call Battle state") == "2"; ++tries) fay.say("wait 0.1");
        all("call Battle winner", fay.say("call Battle winner"), 10);    // a short round has ended by itself
    };

    for (auto& game : games) {
        game->say("call UI QuickPlayType 10 2 false");
        game->await(battle + "gameProcess", "1", 60);
    }
    all("call Battle state", "2", 90);
    changeMasters();
    expectSameSides();
    endRound("0");
    changeMasters();    // while the best player is shown
    all("call Battle state", "1", 60);
    changeMasters();
    all("call Battle state", "2", 60);
    expectSameSides();
    endRound("1");
    all("call Battle state", "2", 90);
    for (auto& game : games) game->say("set Profile:GameParamsScript.nextMapTime 1");
    endRound("0");
    changeMasters();
    all("scene", "Depot", 60);
    all("call Battle state", "2", 90);
    expectSameSides();

    Database database(server.folder / "data" / "accounts.db");
    for (size_t i = 0; i < games.size(); ++i) {
        auto known = [&](const char* field) {
            return std::stoll(games[i]->say("get Profile:GameParamsScript." + std::string(field)));
        };
        const int64_t account = std::stoll(accounts[i]);
        EXPECT_EQ(database.number("SELECT glory FROM accounts WHERE id = ?1", account), known("glory"));
        EXPECT_EQ(database.number("SELECT money FROM accounts WHERE id = ?1", account), known("playerMoney"));
    }
}

TEST_F(SlowLinesLong, OneOfTwoWhoTouchAFlagTogetherHasIt) {
    for (const char* name : {"ann", "bob", "cid"}) play(name, GameType::captureTheFlag);
    RunningGame &ann = *games[0], &bob = *games[1], &cid = *games[2];
    const std::string flagOfBlue = "get flags/blue/where:Label.text";
    for (RunningGame* red : {&ann, &cid}) red->say("call " + own(*red) + " Teleport 85,10,24");
    const std::string carrier = ann.say("until flags/blue/where:Label.text != at home 10");
    EXPECT_THAT(carrier, HasSubstr("Player"));
    for (RunningGame* game : {&bob, &cid}) game->await(flagOfBlue, carrier);
    for (RunningGame* red : {&ann, &cid}) red->say("call " + own(*red) + " Die 0 0 false -1 100");
    for (const auto& game : games) game->await(flagOfBlue, "dropped");
}

TEST_F(SlowLinesLong, FriendsWhoPressPlayTogetherMeet) {
    for (const char* name : {"ann", "bob", "cid", "dan"}) enter(name);
    for (int battles = 0; battles < 2; ++battles) {    // the second time they come from one
        for (auto& game : games) game->say("set Profile:GameParamsScript.glory 100");
        for (auto& game : games) game->say("call UI QuickPlayType 2 1 false");
        for (auto& game : games) game->await(battle + "currentNumPlayers", "4", 60);
        for (auto& game : games) game->say("call Battle ExitGame");
        for (auto& game : games) game->await("scene", "MainMenu");
    }
}

TEST_F(RoomsTestLong, APrivateRoomIsListedAndTakesWhoKnowsItsPassword) {
    RunningGame &ann = enter("ann"), &bob = enter("bob");
    ann.say("call UI createPrivate Ann 10 3 sesame false");
    ann.await("scene", "Lobby");
    bob.say("call UI Connect");
    bob.await("get " + menu + "rooms[0].roomPassword", "*");
    std::string name = bob.say("get " + menu + "rooms[0].name");
    EXPECT_THAT(name, HasSubstr("Ann"));
    EXPECT_EQ(bob.say("get " + menu + "rooms[0].maxPlayers"), "12") << "all that the map takes";

    bob.say("call UI joinRoom " + name + " Sesame");
    bob.await("get popup:object.active", "false");
    EXPECT_EQ(bob.say("scene"), "MainMenu");
    bob.say("call UI joinRoom " + name + " sesame");
    bob.await("scene", "Lobby");
}

TEST_F(RoomsTestLong, AFriendWhoOnlyWatchesSeesTheScoreAndTheEnd) {
    RunningGame &ann = enter("ann"), &bob = enter("bob");
    ann.say("call UI createPrivate Ann 4 1 _ true");
    ann.await("scene", "Lobby");
    bob.say("call UI Connect");
    bob.await("get " + menu + "rooms[0].roomPassword", "*");
    bob.say("call UI joinRoom " + bob.say("get " + menu + "rooms[0].name") + " _");
    bob.await("scene", "Lobby");
    ann.click("\"START\"");
    for (RunningGame* game : {&ann, &bob}) game->await(battle + "gameProcess", "1", 60);
    ann.await("get teams:object.active", "true");
    bob.say("wait 1");    // a battle that ends at once was over before he came
    for (RunningGame* game : {&ann, &bob}) {
        setScore(*game, 0, 250);
        game->await("get dialog_results/column/band/column/title:Label.text", "RED WINS  250 : 0");
    }
}

TEST_F(RoomsTestLong, ABattleGoesOnWhenItsMembersComeAndGo) {
    const std::string score = "get Battle:BattleControllerScript.teamScore";
    constexpr GameType type = GameType::captureTheFlag;
    RunningGame &ann = play("ann", type), &bob = play("bob", type);
    for (int point = 0; point < 3; ++point) ann.say("call NetworkObject(copy)[1] ChangeTeamScore 1 1");
    bob.await(score, "[0, 3, 0, 0]");
    RunningGame& cid = play("cid", type);
    cid.await(score, "[0, 3, 0, 0]");    // the master tells those who come late
    EXPECT_EQ(cid.say("find NetworkObject(copy)"),
              "NetworkObject(copy)[1] | NetworkObject(copy)[2] | NetworkObject(copy)[3]");

    ann.say("call Battle ExitGame");
    ann.await("scene", "MainMenu");
    cid.await("find NetworkObject(copy)", "NetworkObject(copy)[1] | NetworkObject(copy)[2]");
    bob.say("cut 7");
    bob.await("get Battle:BattleControllerScript.isReconnecting", "true");
    bob.await("get Battle:BattleControllerScript.isReconnecting", "false");
    cid.say("call NetworkObject(copy)[1] ChangeTeamScore 1 0");
    bob.await(score, "[1, 3, 0, 0]");
    EXPECT_EQ(bob.say("find NetworkObject(copy)"), "NetworkObject(copy)[1] | NetworkObject(copy)[2]");
}

TEST_F(RoomsTestLong, AReturningPlayerJoinsTheSideThatHasNobody) {
    RunningGame &ann = play("ann", GameType::captureTheFlag), &bob = play("bob", GameType::captureTheFlag);
    bob.await("get " + own(bob) + ":PlayerScript.team", "1");
    ann.say("call Battle ExitGame");
    ann.say("until home:object.active true 30");
    play(ann, GameType::captureTheFlag);
    ann.await("get " + own(ann) + ":PlayerScript.team", "0");
}

TEST_F(RoomsTestLong, AMemberChangesNoMoreThanHitsOfHisAvatarCan) {
    for (GameType type : {GameType::shooter, GameType::teams}) {
        for (bool hasAvatars : {false, true}) {
            RunningGame& ann = play("ann", type);
            ann.say("wait 4");    // nobody is hurt right after a spawn
            if (hasAvatars) ann.say("set " + own(ann) + ":PlayerScript.health 1000000");
            auto state = [&] {
                std::string all;
                const std::string avatar = "get " + own(ann);
                for (const char* field :
                     {"team", "currentWeapon", "bullets", "clips", "frags", "deadTimes", "Score", "dead"})
                    all += std::string(field) + ' ' + ann.say(avatar + ":PlayerScript." + field) + "; ";
                if (!hasAvatars) all += ann.say(avatar + ":PlayerScript.health") + "; ";
                all += ann.say(avatar + ":object.position") + "; ";
                for (const char* field : {"teamScore", "gameEndTime", "gameProcess"})
                    all += std::string(field) + ' ' + ann.say(battle + field) + "; ";
                return all;
            };
            const std::string before = state();
            auto opponent = sendOpponent();
            opponent->hasAvatars = hasAvatars;
            opponent->attack(15);
            EXPECT_TRUE(opponent->isConnected());
            EXPECT_EQ(state(), before);
            games.clear();
        }
    }
}

TEST_F(RoomsTestLong, AGameStandsWhateverAMemberSends) {
    RunningGame& ann = play("ann");
    auto opponent = sendOpponent();
    opponent->attack(20);
    EXPECT_TRUE(opponent->isConnected()) << "he has broken no rule of the relay";
    EXPECT_EQ(ann.say("scene"), "Yard") << "the battle goes on";
    Vector3 place;
    std::sscanf(ann.say("get Player(copy)[1]:object.position").c_str(), "%f %f %f", &place.x, &place.y, &place.z);
    EXPECT_LT(glm::length(place), 200) << "on the map";
}

TEST_F(RoomsTestLong, SidesTakePointsAndHoldThem) {
    RunningGame &ann = play("ann", GameType::dominating), &bob = play("bob", GameType::dominating);
    const std::string point = ann.say("find Dominating");
    const std::string first = "get " + point.substr(point.find("| ") + 2, point.rfind(" |") - point.find("| ") - 2) +
                              ":DominatingPointScript.teamCaptured";
    ann.say("call " + own(ann) + " Teleport 30,8,23");
    bob.await(first, "1");    // red has it
    RunningGame& cid = play("cid", GameType::dominating);
    cid.await(first, "1");    // the master tells those who come late
    ann.say("call Battle ExitGame");
    cid.say("until Battle:BattleControllerScript.currentNumPlayers 2 10");
    const std::string before = cid.say("get Battle:BattleControllerScript.teamScore");
    cid.say("until Battle:BattleControllerScript.teamScore != " + before + " 10");    // the next master goes on counting
    EXPECT_EQ(cid.say("get Battle:BattleControllerScript.teamScore"),
              bob.say("get Battle:BattleControllerScript.teamScore"));
}

namespace {

// Four players in battles with a goal: one comes late, one loses his line, and the master leaves.
class GoalsLong : public RoomsTestLong {
protected:
    const std::string score = battle + "teamScore";

    void begin(GameType type) {
        for (const char* name : {"ann", "bob", "cid"}) play(name, type);
    }
    RunningGame& game(size_t number) { return *games[number]; }
    std::vector<RunningGame*> everybody() const {
        std::vector<RunningGame*> all;
        for (const auto& one : games) all.push_back(one.get());
        return all;
    }
    void expectScore(const std::string& wanted) {
        for (RunningGame* one : everybody()) one->await(score, wanted);
    }
    // With the second and the third player still there, and a fourth one.
    void changeMembers(GameType type) {
        game(2).say("cut 7");
        play("dan", type);
        game(2).await(battle + "isReconnecting", "false");
        game(0).say("call Battle ExitGame");
        game(0).await("scene", "MainMenu");
        games.erase(games.begin());
    }
    void expectEnd(const std::string& title) {
        for (RunningGame* one : everybody()) {
            one->await(battle + "gameProcess", "3", 30);
            EXPECT_EQ(one->say("get band/column/title:Label.text"), title);
        }
    }
};

}

TEST_F(GoalsLong, ABombIsPlantedAndDisarmedUntilASideHasTen) {
    RunningGame &ann = play("ann", GameType::bomb), &bob = play("bob", GameType::bomb);
    ann.say("wait 2");
    put(ann, "65,8,21", 0, -65);
    ann.say(walk);
    hold(ann, "Mouse0", 8);
    RunningGame& cid = play("cid", GameType::bomb);
    cid.await("get order/what:Label.text", "Guard the bomb until it goes off");    // he sees it, too
    put(bob, "65,8,23.2", 180, -41);
    bob.say(walk);
    hold(bob, "E", 6);
    bob.say("wait 0.3");
    hold(bob, "E", 5);
    expectScore("[0, 1, 0, 0]");
    changeMembers(GameType::bomb);
    expectScore("[0, 1, 0, 0]");
    game(0).say("until Battle:BattleControllerScript.gameProcess 1 20");
    for (RunningGame* one : everybody()) one->say("set " + battle.substr(4) + "teamScore 0 9 0 0");
    game(0).say("wait 4");
    game(1).say("call " + own(game(1)) + " Die 0 0 false -1 100");    // the only attacker left
    expectEnd("BLUE WINS  10 : 0");
}

TEST_F(GoalsLong, APlantedBombOutlivesWhoHasPlantedIt) {
    RunningGame& ann = play("ann", GameType::bomb, "blueJoin");
    RunningGame &bob = play("bob", GameType::bomb, "redJoin"), &cid = play("cid", GameType::bomb, "redJoin");
    ann.say("wait 2");
    const std::string order = "get order/what:Label.text";
    const bool bobHasIt = bob.say(order) == "You have the bomb: plant it";
    RunningGame &planter = bobHasIt ? bob : cid, &mate = bobHasIt ? cid : bob;
    put(planter, "65,8,21", 0, -65);
    planter.say(walk);
    hold(planter, "Mouse0", 7);
    planter.say("call Battle ExitGame");
    planter.await("scene", "MainMenu");
    EXPECT_EQ(mate.say(order), "Guard the bomb until it goes off");

    // A lost line brings no dead player back to life; the next round does.
    mate.say("call " + own(mate) + " Die 0 0 false -1 100");
    mate.say("cut 7");
    mate.await(battle + "isReconnecting", "true");
    mate.await(battle + "isReconnecting", "false");
    mate.say("wait 1");
    EXPECT_EQ(mate.say("get " + own(mate) + ":PlayerScript.dead"), "true");
    put(ann, "65,8,23.2", 180, -41);
    ann.say(walk);
    hold(ann, "E", 11);
    for (RunningGame* one : {&ann, &mate}) one->await(score, "[0, 1, 0, 0]");
    mate.await("get " + own(mate) + ":PlayerScript.dead", "false");
}

TEST_F(GoalsLong, ARoundOfTheBombWaitsForALostConnection) {
    RunningGame& ann = play("ann", GameType::bomb, "redJoin");
    RunningGame &bob = play("bob", GameType::bomb, "blueJoin"), &cid = play("cid", GameType::bomb, "redJoin");
    ann.say("wait 2");
    cid.say("call " + own(cid) + " Die 0 0 false -1 100");
    bob.say("cut 7");
    bob.await(battle + "isReconnecting", "true");
    bob.await(battle + "isReconnecting", "false");
    ann.say("wait 1");
    EXPECT_EQ(ann.say(battle + "gameProcess"), "1");
    EXPECT_EQ(cid.say("get " + own(cid) + ":PlayerScript.dead"), "true") << "no new round has begun";
}

TEST_F(GoalsLong, WhoeverHoldsThePointsHasThreeHundredFirst) {
    begin(GameType::dominating);
    put(game(1), "65,8,23");
    game(1).say("until Battle:BattleControllerScript.teamScore [0, 1, 0, 0] 20");
    changeMembers(GameType::dominating);
    for (RunningGame* one : everybody()) one->say("set " + battle.substr(4) + "teamScore 3 299 0 0");
    expectEnd("BLUE WINS  300 : 3");
}

TEST_F(GoalsLong, MoreFlagsWinWhenTheTimeIsOver) {
    begin(GameType::captureTheFlag);
    const bool isBlue = game(1).say("get " + own(game(1)) + ":PlayerScript.team") == "1";
    const std::string red = "10,10,24", blue = "85,10,24";
    const std::string walk = "12";    // seconds; who has jumped takes no flag until he could have run there
    put(game(1), isBlue ? red : blue);
    game(1).say("wait " + walk);
    // The flag falls with its carrier, and one of its own side brings it home.
    const std::string where = std::string("get flags/") + (isBlue ? "red" : "blue") + "/where:Label.text";
    put(game(1), "48,8,16");
    game(1).say("call " + own(game(1)) + " Die 0 0 false -1 100");
    for (RunningGame* one : everybody()) one->await(where, "dropped");
    put(game(0), "48,8,16");
    for (RunningGame* one : everybody()) one->await(where, "at home");
    game(1).await("get " + own(game(1)) + ":PlayerScript.dead", "false");
    put(game(1), isBlue ? red : blue);
    game(1).say("wait " + walk);
    put(game(1), isBlue ? blue : red);
    expectScore(isBlue ? "[0, 1, 0, 0]" : "[1, 0, 0, 0]");
    changeMembers(GameType::captureTheFlag);
    expectScore(isBlue ? "[0, 1, 0, 0]" : "[1, 0, 0, 0]");
    for (RunningGame* one : everybody()) one->say("set " + battle.substr(4) + "gameEndTime 1");
    expectEnd(isBlue ? "BLUE WINS  1 : 0" : "RED WINS  1 : 0");
}

TEST_F(GoalsLong, AClanWarBeginsWhenBothSidesAreFull) {
    const char* names[] = {"ann", "bob", "cid", "dan", "eve"};
    std::vector<int64_t> accounts;
    for (const char* name : names) accounts.push_back(std::stoll(enter(name).say("get Profile:GameParamsScript.playerId")));
    games.clear();
    {
        Database database(server.folder / "data" / "accounts.db");
        Database::Transaction transaction(database);
        for (int64_t clan : {1, 2}) {
            const std::string tag = clan == 1 ? "ONE" : "TWO";
            database.run("INSERT INTO clans (id, name, tag, plainTag, owner) VALUES (?1, ?2, ?2, ?2, ?3)", clan, tag,
                         accounts[static_cast<size_t>(clan - 1)]);
        }
        for (size_t i = 0; i < accounts.size(); ++i)
            database.run("INSERT INTO clanMembers (account, clan, joined) VALUES (?1, ?2, 1)", accounts[i],
                         static_cast<int64_t>(1 + i % 2));
        transaction.commit();
    }
    auto joinWar = [&](const char* name) -> RunningGame& {
        RunningGame& game = enter(name);
        game.say("set Profile:GameParamsScript.clanwarNumPlayers 4");
        game.say("call window/own onOpenWar");
        game.await(battle + "gameProcess", "1", 60);
        return game;
    };
    for (const char* name : {"ann", "bob", "cid", "dan"}) {
        RunningGame& game = joinWar(name);
        if (games.size() < 4) EXPECT_EQ(game.say("get row/timer/time:Label.text"), "---");
    }
    for (RunningGame* one : everybody()) one->await("get Battle:GTClanWar.started", "true");
    game(0).say("wait 4");
    for (RunningGame* one : everybody()) setScore(*one, 0, 3);
    expectScore("[3, 0, 0, 0]");
    game(3).say("cut 7");
    game(3).await(battle + "isReconnecting", "true");
    game(3).await(battle + "isReconnecting", "false");
    expectScore("[3, 0, 0, 0]");
    // The master leaves, and a mate takes his place.
    game(0).say("call Battle ExitGame");
    game(0).await("scene", "MainMenu");
    games.erase(games.begin());
    RunningGame& eve = joinWar("eve");
    EXPECT_EQ(eve.say("get " + own(eve) + ":PlayerScript.team"), "0");
    expectScore("[3, 0, 0, 0]");
    eve.await("get Battle:GTClanWar.started", "true");
    for (RunningGame* one : everybody()) setScore(*one, 1, 1);
    for (RunningGame* one : everybody()) one->say("set " + battle.substr(4) + "gameEndTime 1");
    expectEnd("RED WINS  3 : 1");
    Database database(server.folder / "data" / "accounts.db");
    for (int i = 0; i < 50 && database.number("SELECT count(*) FROM clanDays") == 0; ++i) game(0).say("wait 0.1");
    EXPECT_EQ(database.number("SELECT sum(wins) FROM clanDays WHERE clan = 1"), 1);
    EXPECT_EQ(database.number("SELECT sum(losses) FROM clanDays WHERE clan = 2"), 1);
}
