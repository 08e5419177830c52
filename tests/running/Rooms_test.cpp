#include "engine/base/format.h"
#include "services/gameserver/Database.h"
#include "tests/running/Fighter.h"
#include "tests/running/Opponent.h"

#include <gmock/gmock.h>

using namespace tess;
using fight::battle, fight::Player;
using testing::HasSubstr;

namespace {

class RoomsTestLong : public fight::Battles {
protected:
    using Battles::Battles;

    // Sides by turns, or as it is said.
    Player& play(const std::string& name, GameType type = GameType::teams, const std::string& side = "") {
        Player& player = enter(name);
        play(player, type, side);
        return player;
    }
    void play(Player& player, GameType type = GameType::teams, const std::string& side = "") {
        player.search(type, type == GameType::hide ? 2 : 1);
        const bool isAsked = type == GameType::teams || type == GameType::dominating || type == GameType::bomb;
        if (isAsked) player.game.click(!side.empty() ? side : players.size() % 2 ? "redJoin" : "blueJoin");
        player.game.await(battle + "gameProcess", "1", 60);
        player.findOwn();
    }
    void awaitAll(const std::string& question, const std::string& answer, int seconds = 20) {
        for (auto& player : players) player->game.await(question, answer, seconds);
    }
    // Sets the score on this client alone, as if the kills had happened.
    static void setScore(Player& player, int team, int score) {
        player.game.say("set Battle:BattleControllerScript.teamScore[" + std::to_string(team) + "] " +
                        std::to_string(score));
    }
};

const std::string menu = "UI:OnlineManager.";

class SlowLinesLong : public RoomsTestLong {
protected:
    SlowLinesLong() : RoomsTestLong(0.08) {}

    // All have that score, and the same clock.
    static void expectSameBattle(Player& one, Player& other, const std::string& score) {
        for (Player* player : {&one, &other}) player->game.await(battle + "teamScore", score);
        EXPECT_GT(one.secondsLeft(), 0);
        EXPECT_NEAR(one.secondsLeft(), other.secondsLeft(), 2);
    }
};

}

TEST_F(SlowLinesLong, WhoeverWasAwayHasTheBattleOfTheOthers) {
    Player &ann = play("ann"), &cid = enter("cid");
    setScore(ann, 1, 3);
    ann.endIn(300);         // half of what a new battle has
    ann.line->silence();    // the relay takes her for the master for some seconds more
    play(cid);
    ann.awaitLoss();
    ann.awaitReturn();
    expectSameBattle(ann, cid, "[0, 3, 0, 0]");

    cid.line->refuse(true);
    cid.line->silence();
    cid.awaitLoss();
    ann.game.say("wait 2");    // until she is the master again
    setScore(ann, 0, 6);
    cid.line->refuse(false);
    cid.awaitReturn();
    expectSameBattle(ann, cid, "[6, 3, 0, 0]");
}

TEST_F(SlowLinesLong, WhoeverLosesTheConnectionWhileEnteringPlaysAfterTheReturn) {
    Player& ann = enter("ann");
    ann.line->setDelay(0.3);
    ann.search(GameType::teams);
    ann.game.await("get start_teams:object.active", "true", 60);
    ann.line->refuse(true);
    ann.line->cut();
    ann.awaitLoss();
    ann.game.awaitEndOf("NetworkObject(copy)");    // the hub goes with the connection
    ann.game.click("redJoin");
    ann.line->refuse(false);
    ann.game.say("until Battle:BattleControllerScript.gameProcess 1 20");

    ann.line->cut();    // before the room has heard of the avatar
    ann.awaitLoss();
    ann.awaitReturn();
    ann.game.await(battle + "gameProcess", "1");
    ann.findOwn();
    ann.await("team", 0);
}

TEST_F(SlowLinesLong, WhoeverWasAwayAtTheEndSeesTheResultOfTheOthers) {
    constexpr GameType type = GameType::captureTheFlag;
    Player &ann = play("ann", type), &bob = play("bob", type);
    for (Player* player : {&ann, &bob}) player->endIn(8);
    bob.line->refuse(true);
    bob.line->cut();
    bob.awaitLoss();
    ann.game.say("call NetworkObject(copy)[1] ChangeTeamScore 1 0");
    ann.game.await(battle + "gameProcess", "3");
    bob.line->refuse(false);
    awaitAll("get dialog_results/column/band/column/title:Label.text", "RED WINS  1 : 0");
}

TEST_F(SlowLinesLong, WhoeverWasAwayWhileTheMapChangedFollowsTheOthers) {
    for (const char* name : {"ann", "bob", "cid"}) {
        Player& player = enter(name);
        for (const char* rule : {"nextMapTime 1", "SecondsToStartNewRound 1"})
            player.game.say("set Profile:GameParamsScript." + std::string(rule));
        play(player, GameType::hide);
    }
    Player &ann = *players[0], &bob = *players[1], &cid = *players[2];
    ann.game.await("call Battle state", "2", 60);
    const std::string side = bob.get("team");
    bob.line->refuse(true);
    bob.line->silence();
    bob.awaitLoss();
    for (Player* player : {&cid, &ann}) player->game.say("console losewin " + side);
    cid.game.await("scene", "Depot", 40);
    cid.game.say("call Battle ExitGame");    // while it loads
    bob.line->refuse(false);
    bob.game.say("until Profile:GameParamsScript.playerMoney >= 501 20");    // his side has won, so he is paid for the round
    for (Player* player : {&ann, &bob}) {
        player->game.await("scene", "Depot", 40);
        player->game.say("set Profile:GameParamsScript.nextMapTime 420");
        player->game.await(battle + "gameProcess", "1", 40);
        player->game.await("call Battle state", "2", 60);
    }
    cid.game.await("scene", "MainMenu");
    EXPECT_EQ(ann.game.say(battle + "currentNumPlayers"), bob.game.say(battle + "currentNumPlayers"));
    for (Player* player : {&ann, &bob}) player->findOwn();
    EXPECT_NE(ann.copyOf(bob), "nobody");
    EXPECT_NE(bob.copyOf(ann), "nobody");
}

TEST_F(SlowLinesLong, ACutLineSavesNobodyFromTheInfection) {
    for (const char* name : {"ann", "bob", "cid"}) {
        Player& player = enter(name);
        player.game.say("set Profile:GameParamsScript.chancToEvent 100 0 0");    // the caught come back
        play(player, GameType::hide);
    }
    awaitAll("call Battle state", "2", 90);
    Player& bob = **std::ranges::find_if(players, [](auto& player) { return player->get("team") == "1"; });
    for (auto& player : players) {    // the round goes on as long as others live
        for (int i = 1; i < 10; ++i)
            player->game.ask("set Player(copy)[" + std::to_string(i) + "]:PlayerScript.health 1000000");
    }
    const std::string id = bob.get("onlineId"), idOfBot = std::to_string(std::stoi(id) + 1);
    for (const std::string& caught : {idOfBot, id}) bob.game.say("call " + bob.otherNamed(caught) + " Die 0 0 false -1 100");
    bob.line->refuse(true);
    bob.line->cut();
    bob.awaitLoss();
    bob.line->refuse(false);
    bob.awaitReturn();
    EXPECT_THAT(bob.chat(), Not(HasSubstr("has left"))) << "the bots were gone only for him";
    for (auto& player : players) {
        for (const std::string& caught : {idOfBot, id}) {
            auto ofCaught = [&](const char* field) {
                return player->game.ask("get " + player->otherNamed(caught) + ":PlayerScript." + field);
            };
            ASSERT_TRUE(soon([&] { return ofCaught("team") == "ok 0"; }, 30));
            EXPECT_EQ(ofCaught("deadTimes"), "ok 1");
        }
    }
}

TEST_F(SlowLinesLong, AHuntWaitsForAHeroWhoseLineIsCut) {
    for (const char* name : {"ann", "bob"}) {
        Player& player = enter(name);
        player.game.say("set Profile:GameParamsScript.chancToEvent 1 0 100");
        play(player, GameType::hide);
    }
    Player &ann = *players[0], &bob = *players[1];
    for (int tries = 0; tries < 90 && ann.game.ask("until Battle:HideController.iventNum 2 1") != "ok 2"; ++tries)
        for (auto& player : players) player->game.say("console losewin 0");    // one round in fifty has no hero
    awaitAll("get boss:object.active", "true");                                // everybody sees how he is
    const bool isAnn = ann.get("team") == "1";
    Player &hero = isAnn ? ann : bob, &zombie = isAnn ? bob : ann;
    hero.set("health", 1'000'000);
    hero.line->silence();
    hero.awaitLoss();
    hero.awaitReturn();
    zombie.game.await("get boss:object.active", "true");
    EXPECT_EQ(zombie.game.say("call Battle state"), "2");
}

TEST_F(SlowLinesLong, WhoeverIsAwayWhenARoundBeginsPlaysIt) {
    for (const char* name : {"ann", "bob"}) {
        Player& player = enter(name);
        player.game.say("set Profile:GameParamsScript.SecondsToStartNewRound 5");
        play(player, GameType::hide);
    }
    Player &ann = *players[0], &bob = *players[1];
    auto avatar = [](int number) { return "Player(copy)[" + std::to_string(number) + "]"; };
    ann.game.await("call Battle state", "2", 90);
    for (auto& player : players) {    // all humans die, so the round ends
        for (int i = 1; i <= 6; ++i) player->game.ask("call " + avatar(i) + " Die 0 0 false -1 100");
    }
    bob.game.await(battle + "gameProcess", "2", 30);
    bob.line->refuse(true);
    bob.line->cut();
    ann.game.await(battle + "gameProcess", "1", 30);
    bob.line->refuse(false);
    bob.awaitReturn();
    for (int i = 1; i <= 6; ++i) awaitAll("get " + avatar(i) + ":PlayerScript.dead", "false", 5);
}

TEST_F(SlowLinesLong, SixAgreeOnEachRoundOfAnInfection) {
    for (const char* name : {"ann", "bob", "cid", "dan", "eve", "fay"}) enter(name);
    // The first two of the room follow each other.
    int changes = 0;
    auto changeMasters = [&] {
        Player& master = *players[changes++ % 2];
        master.line->silence();
        master.awaitLoss();
        master.awaitReturn();
    };
    // Somebody may be caught while they are asked.
    auto expectSameSides = [&] {
        auto sides = [](Player& player) {
            std::map<std::string, std::string> known;
            for (int i = 1; i <= 18; ++i) {
                const std::string avatar = "get Player(copy)[" + std::to_string(i) + "]:PlayerScript.";
                if (const std::string id = player.game.ask(avatar + "onlineId"); id.starts_with("ok"))
                    known[id] = player.game.ask(avatar + "team");
            }
            return known;
        };
        std::vector<std::map<std::string, std::string>> known(players.size());
        auto agree = [&] {
            std::ranges::transform(players, known.begin(), [&](auto& player) { return sides(*player); });
            return known.front().size() > 6 && std::ranges::count(known, known.front()) == static_cast<long>(known.size());
        };
        for (int tries = 0; tries < 10 && !agree(); ++tries) continue;
        for (const auto& ofOne : known) EXPECT_EQ(ofOne, known.front());
    };
    auto endRound = [&](const std::string& winner) {
        for (auto& player : players) player->game.say("console losewin " + winner);    // the master does it
        DrivenGame& game = players.back()->game;
        game.awaitOther("call Battle state", "2");
        awaitAll("call Battle winner", game.say("call Battle winner"), 10);    // a short round has ended by itself
    };

    for (auto& player : players) play(*player, GameType::hide);
    awaitAll("call Battle state", "2", 90);
    changeMasters();
    expectSameSides();
    endRound("0");
    changeMasters();    // while the best player is shown
    awaitAll("call Battle state", "1", 60);
    changeMasters();
    awaitAll("call Battle state", "2", 60);
    expectSameSides();
    endRound("1");
    awaitAll("call Battle state", "2", 90);
    for (auto& player : players) player->game.say("set Profile:GameParamsScript.nextMapTime 1");
    endRound("0");
    changeMasters();
    awaitAll("scene", "Depot", 60);
    awaitAll("call Battle state", "2", 90);
    expectSameSides();

    Database database(server.folder / "data" / "accounts.db");
    for (auto& player : players) {
        auto known = [&](const char* field) {
            return std::stoll(player->game.say("get Profile:GameParamsScript." + std::string(field)));
        };
        const int64_t account = known("playerId");
        EXPECT_EQ(database.number("SELECT glory FROM accounts WHERE id = ?1", account), known("glory"));
        EXPECT_EQ(database.number("SELECT money FROM accounts WHERE id = ?1", account), known("playerMoney"));
    }
}

TEST_F(SlowLinesLong, OneOfTwoWhoTouchAFlagTogetherHasIt) {
    for (const char* name : {"ann", "bob", "cid"}) play(name, GameType::captureTheFlag);
    Player &ann = *players[0], &cid = *players[2];
    const std::string flagOfBlue = "get flags/blue/where:Label.text";
    ann.stand("82,10,24", 90);
    cid.stand("85,10,27", 180);
    for (Player* red : {&ann, &cid}) awaitTrust(*red);
    for (Player* red : {&ann, &cid}) red->game.say("press W");
    const std::string carrier = ann.game.say("until flags/blue/where:Label.text != at home 10");
    for (Player* red : {&ann, &cid}) red->game.say("release W");
    EXPECT_THAT(carrier, HasSubstr("Player"));
    awaitAll(flagOfBlue, carrier);
    for (Player* red : {&ann, &cid}) red->die();
    awaitAll(flagOfBlue, "dropped");
}

TEST_F(SlowLinesLong, FriendsWhoPressPlayTogetherMeet) {
    for (const char* name : {"ann", "bob", "cid", "dan"}) enter(name);
    for (int battles = 0; battles < 2; ++battles) {    // the second time they come from one
        for (auto& player : players) player->goHome();
        for (auto& player : players) player->search(GameType::shooter);
        awaitAll(battle + "currentNumPlayers", "4", 60);
        for (auto& player : players) player->game.say("call Battle ExitGame");
    }
}

TEST_F(RoomsTestLong, APrivateRoomIsListedAndTakesWhoKnowsItsPassword) {
    Player &ann = enter("ann"), &bob = enter("bob");
    ann.game.say("call UI createPrivate Ann 10 3 sesame false");
    ann.game.await("scene", "Lobby");
    bob.game.say("call UI Connect");
    bob.game.await("get " + menu + "rooms[0].roomPassword", "*");
    std::string name = bob.game.say("get " + menu + "rooms[0].name");
    EXPECT_THAT(name, HasSubstr("Ann"));
    EXPECT_EQ(bob.game.say("get " + menu + "rooms[0].maxPlayers"), "12") << "all that the map takes";

    bob.game.say("call UI joinRoom " + name + " Sesame");
    bob.game.await("get popup:object.active", "false");
    EXPECT_EQ(bob.game.say("scene"), "MainMenu");
    bob.game.say("call UI joinRoom " + name + " sesame");
    bob.game.await("scene", "Lobby");
}

TEST_F(RoomsTestLong, AFriendWhoOnlyWatchesSeesTheScoreAndTheEnd) {
    Player &ann = enter("ann"), &bob = enter("bob");
    ann.game.say("call UI createPrivate Ann 4 1 _ true");
    ann.game.await("scene", "Lobby");
    bob.game.say("call UI Connect");
    bob.game.await("get " + menu + "rooms[0].roomPassword", "*");
    bob.game.say("call UI joinRoom " + bob.game.say("get " + menu + "rooms[0].name") + " _");
    bob.game.await("scene", "Lobby");
    ann.game.click("\"START\"");
    awaitAll(battle + "gameProcess", "1", 60);
    ann.game.await("get teams:object.active", "true");
    bob.game.say("wait 0.5");    // a battle that ends at once was over before he came
    for (Player* player : {&ann, &bob}) {
        setScore(*player, 0, 250);
        player->game.await("get dialog_results/column/band/column/title:Label.text", "RED WINS  250 : 0");
    }
}

TEST_F(RoomsTestLong, ABattleGoesOnWhenItsMembersComeAndGo) {
    const std::string score = "get Battle:BattleControllerScript.teamScore";
    constexpr GameType type = GameType::captureTheFlag;
    // Each point comes while nobody else is there: others would ask for the flag.
    Player& ann = play("ann", type);
    ann.game.say("call NetworkObject(copy) ChangeTeamScore 1 1");
    Player &bob = play("bob", type), &cid = play("cid", type);
    cid.game.await(score, "[0, 1, 0, 0]");    // the master tells those who come late
    EXPECT_EQ(cid.game.say("find NetworkObject(copy)"),
              "NetworkObject(copy)[1] | NetworkObject(copy)[2] | NetworkObject(copy)[3]");

    ann.game.say("call Battle ExitGame");
    ann.game.await("scene", "MainMenu");
    cid.game.await("find NetworkObject(copy)", "NetworkObject(copy)[1] | NetworkObject(copy)[2]");
    bob.line->refuse(true);
    bob.line->cut();
    bob.awaitLoss();
    cid.game.say("call NetworkObject(copy)[2] ChangeTeamScore 1 0");
    cid.game.await(score, "[1, 1, 0, 0]");
    bob.line->refuse(false);
    bob.awaitReturn();
    bob.game.await(score, "[1, 1, 0, 0]");
    EXPECT_EQ(bob.game.say("find NetworkObject(copy)"), "NetworkObject(copy)[1] | NetworkObject(copy)[2]");
}

TEST_F(RoomsTestLong, AReturningPlayerJoinsTheSideThatHasNobody) {
    Player &ann = play("ann", GameType::captureTheFlag), &bob = play("bob", GameType::captureTheFlag);
    bob.await("team", 1);
    ann.game.say("call Battle ExitGame");
    play(ann, GameType::captureTheFlag);
    ann.await("team", 0);
}

TEST_F(RoomsTestLong, AMemberChangesNoMoreThanHitsOfHisAvatarCan) {
    for (GameType type : {GameType::shooter, GameType::teams}) {
        for (bool hasAvatars : {false, true}) {
            Player& ann = play("ann", type);
            ann.outliveProtection();
            if (hasAvatars) ann.set("health", 1'000'000);
            auto state = [&] {
                std::string all;
                for (const char* field :
                     {"team", "currentWeapon", "bullets", "clips", "frags", "deadTimes", "Score", "dead"})
                    all += std::string(field) + ' ' + ann.get(field) + "; ";
                if (!hasAvatars) all += ann.get("health") + "; ";
                all += ann.placeOf(ann.own) + "; ";
                for (const char* field : {"teamScore", "gameEndTime", "gameProcess"})
                    all += std::string(field) + ' ' + ann.battle(field) + "; ";
                return all;
            };
            const std::string before = state();
            Opponent opponent(server);
            opponent.hasAvatars = hasAvatars;
            opponent.attack(15);
            EXPECT_TRUE(opponent.isConnected());
            EXPECT_EQ(state(), before);
            players.clear();
        }
    }
}

TEST_F(RoomsTestLong, AGameStandsWhateverAMemberSends) {
    Player& ann = play("ann");
    Opponent opponent(server);
    opponent.attack(20);
    EXPECT_TRUE(opponent.isConnected()) << "he has broken no rule of the relay";
    EXPECT_EQ(ann.game.say("scene"), "Yard") << "the battle goes on";
    EXPECT_LT(glm::length(ann.place("Player(copy)[1]")), 200) << "on the map";
}

TEST_F(RoomsTestLong, SidesTakePointsAndHoldThem) {
    Player &ann = play("ann", GameType::dominating), &bob = play("bob", GameType::dominating);
    const std::string point = ann.game.say("find Dominating");
    const std::string first = "get " + point.substr(point.find("| ") + 2, point.rfind(" |") - point.find("| ") - 2) +
                              ":DominatingPointScript.teamCaptured";
    ann.walk("30,8,23");
    bob.game.await(first, "1");    // red has it
    Player& cid = play("cid", GameType::dominating);
    cid.game.await(first, "1");    // the master tells those who come late
    ann.game.say("call Battle ExitGame");
    cid.game.say("until Battle:BattleControllerScript.currentNumPlayers 2 10");
    const std::string before = cid.game.say("get Battle:BattleControllerScript.teamScore");
    cid.game.say("until Battle:BattleControllerScript.teamScore != " + before +
                 " 10");    // the next master goes on counting
    EXPECT_EQ(cid.game.say("get Battle:BattleControllerScript.teamScore"),
              bob.game.say("get Battle:BattleControllerScript.teamScore"));
}

namespace {

// Four players in battles with a goal: one comes late, one loses his line, and the master leaves.
class GoalsLong : public RoomsTestLong {
protected:
    const std::string score = battle + "teamScore", order = "get order/what:Label.text";

    void begin(GameType type) {
        for (const char* name : {"ann", "bob", "cid"}) play(name, type);
    }
    void expectScore(const std::string& wanted) { awaitAll(score, wanted); }
    // With the second and the third player still there, and a fourth one.
    void changeMembers(GameType type) {
        players[2]->game.say("cut 10");
        players[2]->awaitLoss();
        play("dan", type);
        players[2]->awaitReturn();
        leave(*players[0]);
    }
    void leave(Player& player) {
        player.game.say("call Battle ExitGame");
        player.goHome();
        std::erase_if(players, [&](auto& each) { return each.get() == &player; });
        for (auto& other : players) other->findOwn();
    }
    void expectEnd(const std::string& title) {
        for (auto& player : players) {
            player->game.await(battle + "gameProcess", "3", 30);
            EXPECT_EQ(player->game.say("get band/column/title:Label.text"), title);
        }
    }
    // The attacker who has the bomb, once the round has begun.
    Player& awaitBearer() {
        Player* bearer = nullptr;
        auto hasBomb = [&](auto& player) { return player->game.say(order) == "You have the bomb: plant it"; };
        const bool isGiven = soon(
            [&] {
                const auto found = std::ranges::find_if(players, hasBomb);
                bearer = found == players.end() ? nullptr : found->get();
                return bearer;
            },
            30);
        return isGiven ? *bearer : throw std::runtime_error("nobody gets the bomb");
    }
    void plant(Player& bearer) {
        bearer.walk("65,8,22");
        bearer.game.await(order, "Look at the floor and keep the fire button pressed");
        const Vector3 feet = bearer.place(bearer.own);
        bearer.face(formatText("{0},{1},{2}", feet.x, feet.y, feet.z - 0.6f));
        bearer.game.say("press Mouse0");
        bearer.game.await(order, "Guard the bomb until it goes off");
        bearer.game.say("release Mouse0");
    }
    void goToBomb(Player& player) {
        const Vector3 bomb = player.place("Ticking");    // its planter stands on the other side
        player.walk(formatText("{0},8,{1}", bomb.x, bomb.z - 1.2f));
        player.face(player.placeOf("Ticking"));
    }
};

}

TEST_F(GoalsLong, ABombIsPlantedAndDisarmedUntilASideHasTen) {
    play("ann", GameType::bomb);
    Player& bob = play("bob", GameType::bomb);
    plant(awaitBearer());
    play("cid", GameType::bomb).game.await(order, "Guard the bomb until it goes off");    // he sees it, too
    goToBomb(bob);
    bob.hold("E", 6);
    bob.hold("E", 5);    // the finger may slip
    expectScore("[0, 1, 0, 0]");
    changeMembers(GameType::bomb);
    expectScore("[0, 1, 0, 0]");
    Player& attacker = awaitBearer();    // the only one left; with him, the new round has begun
    for (auto& player : players) player->game.say("set Battle:BattleControllerScript.teamScore 0 9 0 0");
    attacker.die();
    expectEnd("BLUE WINS  10 : 0");
}

TEST_F(GoalsLong, APlantedBombOutlivesWhoHasPlantedIt) {
    Player& ann = play("ann", GameType::bomb, "blueJoin");
    Player &bob = play("bob", GameType::bomb, "redJoin"), &cid = play("cid", GameType::bomb, "redJoin");
    Player& planter = awaitBearer();
    Player& mate = &planter == &bob ? cid : bob;
    plant(planter);
    leave(planter);
    EXPECT_EQ(mate.game.say(order), "Guard the bomb until it goes off");

    // A lost line brings no dead player back to life; the next round does.
    mate.die();
    mate.loseConnection();
    mate.arrive(2);
    EXPECT_EQ(mate.get("dead"), "true");
    goToBomb(ann);
    EXPECT_EQ(mate.get("dead"), "true");
    ann.hold("E", 11);
    expectScore("[0, 1, 0, 0]");
    mate.await("dead", "false");
}

TEST_F(GoalsLong, ARoundOfTheBombWaitsForALostConnection) {
    Player& ann = play("ann", GameType::bomb, "redJoin");
    Player &bob = play("bob", GameType::bomb, "blueJoin"), &cid = play("cid", GameType::bomb, "redJoin");
    awaitBearer();
    cid.die();
    bob.loseConnection();
    ann.game.say("wait 1");    // a new round would begin by then
    EXPECT_EQ(ann.battle("gameProcess"), "1");
    EXPECT_EQ(cid.get("dead"), "true") << "no new round has begun";
}

TEST_F(GoalsLong, WhoeverHoldsThePointsHasThreeHundredFirst) {
    begin(GameType::dominating);
    players[1]->walk("65,8,23");
    players[1]->game.say("until Battle:BattleControllerScript.teamScore [0, 1, 0, 0] 20");
    changeMembers(GameType::dominating);
    for (auto& player : players) player->game.say("set Battle:BattleControllerScript.teamScore 3 299 0 0");
    expectEnd("BLUE WINS  300 : 3");
}

TEST_F(GoalsLong, MoreFlagsWinWhenTheTimeIsOver) {
    begin(GameType::captureTheFlag);
    Player& bob = *players[1];
    const bool isBlue = bob.get("team") == "1";
    const std::string red = "10,10,24", blue = "85,10,24", &home = isBlue ? blue : red, &theirs = isBlue ? red : blue;
    const std::string middle = "48,8,24";
    const std::string where = std::string("flags/") + (isBlue ? "red" : "blue") + "/where:Label.text";
    auto takeFlag = [&] {
        bob.walk(theirs);
        bob.game.say("until " + where + " != at home 5");
    };
    // The flag stays behind when its carrier jumps.
    takeFlag();
    bob.jump(home);
    awaitAll("get " + where, "dropped");
    awaitAll("get " + where, "at home", 30);
    takeFlag();
    // The flag falls with its carrier, and one of its own side brings it home.
    bob.walk(middle);
    bob.die();
    awaitAll("get " + where, "dropped");
    players[0]->walk(middle);
    awaitAll("get " + where, "at home");
    bob.await("dead", "false");
    takeFlag();
    bob.walk(home);
    expectScore(isBlue ? "[0, 1, 0, 0]" : "[1, 0, 0, 0]");
    changeMembers(GameType::captureTheFlag);
    expectScore(isBlue ? "[0, 1, 0, 0]" : "[1, 0, 0, 0]");
    for (auto& player : players) player->game.say("set Battle:BattleControllerScript.gameEndTime 1");
    expectEnd(isBlue ? "BLUE WINS  1 : 0" : "RED WINS  1 : 0");
}

TEST_F(GoalsLong, AClanWarBeginsWhenBothSidesAreFull) {
    const char* names[] = {"ann", "bob", "cid", "dan", "eve"};
    std::vector<int64_t> accounts;
    for (const char* name : names)
        accounts.push_back(std::stoll(enter(name).game.say("get Profile:GameParamsScript.playerId")));
    players.clear();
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
    auto joinWar = [&](const char* name) -> Player& {
        Player& player = enter(name);
        player.game.say("set Profile:GameParamsScript.clanwarNumPlayers 4");
        player.game.say("call window/own onOpenWar");
        player.game.await(battle + "gameProcess", "1", 60);
        player.findOwn();
        return player;
    };
    for (const char* name : {"ann", "bob", "cid", "dan"}) {
        Player& player = joinWar(name);
        if (players.size() < 4) EXPECT_EQ(player.timeLeft(), "---");
    }
    awaitAll("get Battle:GTClanWar.started", "true");
    players[0]->game.say("wait 4");    // until the others have heard of the new war's score
    for (auto& player : players) setScore(*player, 0, 3);
    expectScore("[3, 0, 0, 0]");
    players[3]->loseConnection();
    expectScore("[3, 0, 0, 0]");
    leave(*players[0]);    // she was the master, and a mate takes her place
    Player& eve = joinWar("eve");
    EXPECT_EQ(eve.get("team"), "0");
    expectScore("[3, 0, 0, 0]");
    eve.game.await("get Battle:GTClanWar.started", "true");
    for (auto& player : players) setScore(*player, 1, 1);
    for (auto& player : players) player->game.say("set Battle:BattleControllerScript.gameEndTime 1");
    expectEnd("RED WINS  3 : 1");
    Database database(server.folder / "data" / "accounts.db");
    ASSERT_TRUE(soon([&] { return database.number("SELECT count(*) FROM clanDays") > 0; }));
    EXPECT_EQ(database.number("SELECT sum(wins) FROM clanDays WHERE clan = 1"), 1);
    EXPECT_EQ(database.number("SELECT sum(losses) FROM clanDays WHERE clan = 2"), 1);
}
