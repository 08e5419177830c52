#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <cmath>
#include <memory>
#include <ranges>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

namespace {

constexpr int plenty = 1'000'000;

// Players in a siege of the yard. Who came first is the room's master; who is the next one is up to the relay.
class SiegeLong : public testing::Test {
protected:
    Player& enter(const std::string& name) {
        Player& player = *players.emplace_back(std::make_unique<Player>(server_, name));
        player.game.say("until home:object.active true 20");
        player.game.say("set Profile:GameParamsScript.glory 100");
        player.game.say("call UI QuickPlayType 1 1 false");
        heal();
        return player;
    }
    void heal() {
        for (auto& player : players) {
            player->arrive(static_cast<int>(players.size()));    // others may have left
            player->set("health", plenty);
        }
    }
    // The monsters that he sees, living or just fallen.
    static std::vector<std::string> monsters(Player& player) {
        std::vector<std::string> found;
        for (const char* kind : {"Zombie", "Dog", "Shooter", "Kamikaze", "Boss"}) {
            std::string all = player.game.ask(std::string("find Monster_") + kind + "(copy)");
            if (!all.starts_with("ok ")) continue;
            for (all = all.substr(3) + " | "; !all.empty(); all = all.substr(all.find(" | ") + 3))
                found.push_back(all.substr(0, all.find(" | ")));
        }
        return found;
    }
    // The wave has lost all that it needs, so a pause of twenty seconds begins.
    void winWave() {
        Player& first = *players.front();
        first.game.say("until siege/pause:object.active false 25");
        heal();                        // a pause has made them as healthy as anybody
        first.game.say("wait 1.6");    // the clocks of the others run a second ahead
        for (auto& player : players) player->game.say("set Battle:Survival.survivalKilledMonsters 999");
        first.game.say("until siege/pause:object.active true 5");
    }
    void clear() {
        for (auto& player : players) {    // it works on the master's alone
            // From the last one on, since the numbers of those behind one that goes change.
            for (const std::string& monster : monsters(*player) | std::views::reverse)
                player->game.ask("call " + monster + " networkDestroy");
        }
        players.front()->game.say("wait 0.3");
    }
    static std::string wave(Player& player) {
        return player.battle("gameProcess") + " " + player.game.say("get Battle:Survival.survivalWaveNum");
    }

    std::vector<std::unique_ptr<Player>> players;

private:
    ServerProcess server_;
};

}

TEST_F(SiegeLong, HitsCountOnceAndTheNextMasterGoesOn) {
    Player &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");
    winWave();
    ann.stand("20,10.1,26", 0, 0);
    bob.stand("36,8.1,32", 90, 8);
    cid.stand("60,8.1,32", 0, 0);
    ann.game.say("wait 6");    // until they could have walked there; before that, others take no hit from them
    clear();
    heal();

    // A kamikaze hurts each of its victims once.
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Kamikaze 64,8.1,32 0");
    for (auto& player : players) {
        player->game.say("until Monster_Kamikaze(copy):KamikazeScript.health 30 5");
        player->game.say("set Monster_Kamikaze(copy):KamikazeScript.damageExplode 100");
    }
    cid.awaitHarm(plenty);
    cid.game.say("wait 0.5");    // a second hit would come by then
    EXPECT_GE(cid.health(), plenty - 100);

    // So does a shot at a demon, which stands much. All parts of its body are alike here.
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Boss 40,8.1,32 0");
    const std::string demon = "Monster_Boss(copy):ZombieScript.";
    for (auto& player : players) {
        player->game.say("until " + demon + "health 600 5");
        for (const char* part : {"headshotMul 1", "bodyMul 1"}) player->game.say("set " + demon + part);
    }
    auto shoot = [&](const std::string& before) {
        bob.press("Mouse0");
        return std::stoi(bob.game.say("until " + demon + "_localDamage != " + before + " 5"));
    };
    const int first = shoot("0");
    for (auto& player : players) player->game.say("until " + demon + "health " + std::to_string(600 - first) + " 5");

    // The master falls silent and leaves. The next one goes on with all that the demon has lost, also meanwhile.
    ann.game.say("cut 20");
    const int all = shoot(std::to_string(first));
    players.erase(players.begin());
    for (Player* player : {&bob, &cid}) player->game.say("until " + demon + "health " + std::to_string(600 - all) + " 5");
    bob.awaitHarm(bob.health(), 20);    // it strikes
}

TEST_F(SiegeLong, FourPlayersReachTheTenthWaveThoughTheirMastersLeave) {
    for (const char* name : {"ann", "bob", "cid", "dan"}) enter(name);
    auto all = [&](const std::string& state) {
        for (auto& player : players) EXPECT_EQ(wave(*player), state);
    };
    for (int beaten = 0; beaten < 10; ++beaten) {
        if (beaten == 3) {    // while monsters come
            players.front()->game.say("until siege/pause:object.active false 25");
            players.front()->game.say("wait 5");
            players.erase(players.begin());
            players.front()->game.say("wait 3");
            EXPECT_FALSE(monsters(*players.front()).empty());
        }
        winWave();
        if (beaten == 5) {    // right after the wave
            players.erase(players.begin());
            players.front()->game.say("wait 1");
        }
        if (beaten == 7) {    // before the next one
            players.front()->game.say("wait 9");
            players.erase(players.begin());
            players.front()->game.say("wait 1");    // until he is the master, who alone can clear the map
        }
        clear();
        players.front()->game.say("wait 6");
        heal();
        players.front()->game.say("until Battle:Survival.survivalWaveNum " + std::to_string(beaten + 1) + " 10");
        all("1 " + std::to_string(beaten + 1));
    }
    players.front()->game.say("until siege/pause:object.active false 25");
    players.front()->game.say("wait 8");
    EXPECT_FALSE(monsters(*players.front()).empty());
}

TEST_F(SiegeLong, AMateBringsTheFallenBackAndItIsLostOnceNobodyLives) {
    Player &ann = enter("ann"), &bob = enter("bob");
    winWave();
    clear();
    ann.stand("36,8.1,32", 0, 0);
    bob.stand("40,8.1,32", 0, 0);
    ann.game.say("wait 0.5");
    bob.game.say("call " + bob.own + " Die 0 0 false -6 0");
    ann.game.say("until " + ann.copyOf(bob) + ":PlayerScript.dead true 3");
    ann.game.say("call " + ann.own + " Teleport " + ann.placeOf("Revive(copy)"));
    bob.game.say("until " + bob.own + ":PlayerScript.dead false 6");

    ann.stand("20,10.1,26", 0, 0);    // too far away to help
    ann.game.say("until siege/pause:object.active false 25");
    for (Player* player : {&ann, &bob}) player->game.say("call " + player->own + " Die 0 0 false -6 0");
    for (Player* player : {&ann, &bob}) EXPECT_THAT(player->readResults(), HasSubstr("WAVE 2"));
}

TEST_F(SiegeLong, NobodyIsSafeWhereNoWayLeads) {
    Player& ann = enter("ann");
    ann.stand("46,10.5,31", 180, 0);    // on the fountain
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Zombie 46,8.1,24 0");
    ann.awaitHarm(plenty, 20);
}
