#include "engine/base/format.h"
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

// Players in a siege of the yard. The first one is the room's master, and the relay chooses the next master.
class SiegeLong : public fight::Battles {
protected:
    Player& join(const std::string& name) {
        Player& player = meet(name, GameType::survival);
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
        for (auto& player : players) player->game.say("until siege/pause:object.active false 25");
        heal();
        for (auto& player : players) player->game.say("set Battle:Survival.survivalKilledMonsters 999");
        players.front()->game.say("until siege/pause:object.active true 5");
    }
    void clear() {
        auto isClear = [&] {
            for (auto& player : players) {    // it works on the master's alone
                // The last monster goes first, so the others keep their numbers in the paths.
                for (const std::string& monster : monsters(*player) | std::views::reverse)
                    player->game.ask("call " + monster + " networkDestroy");
            }
            return monsters(*players.front()).empty();
        };
        ASSERT_TRUE(soon(isClear));
    }
    static bool isHunted(Player& player) {
        return soon([&] { return !monsters(player).empty(); }, 20);
    }
    static std::string wave(Player& player) {
        return player.battle("gameProcess") + " " + player.game.say("get Battle:Survival.survivalWaveNum");
    }
};

}

TEST_F(SiegeLong, HitsCountOnceAndTheNextMasterGoesOn) {
    Player &ann = join("ann"), &bob = join("bob"), &cid = join("cid");
    winWave();
    ann.stand("20,10.1,26", 0, 0);
    bob.stand("36,8.1,32", 90, 8);
    cid.stand("60,8.1,32", 0, 0);
    for (Player* other : {&ann, &cid}) bob.awaitTrustOf(*other);
    clear();
    for (auto& player : players) player->awaitHarm(plenty);    // the pause makes them as healthy as anybody
    heal();

    // A kamikaze hurts each of its victims once. It comes in later waves only.
    for (auto& player : players) player->game.say("set Battle:Survival.survivalWaveNum 10");
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Kamikaze 64,8.1,32 0");
    for (auto& player : players) {
        player->game.say("until Monster_Kamikaze(copy):KamikazeScript.health 30 5");
        player->game.say("set Monster_Kamikaze(copy):KamikazeScript.damageExplode 100");
    }
    cid.awaitHarm(plenty);
    cid.game.say("wait 0.5");    // a second hit would come by then
    EXPECT_GE(cid.health(), plenty - 100);

    // A shot at a demon counts once, too. A demon has much health, and all parts of its body are alike here.
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Boss 40,8.1,32 0");
    const std::string demon = "Monster_Boss(copy):ZombieScript.";
    for (auto& player : players) {
        player->game.say("until " + demon + "health 600 5");
        for (const char* part : {"headshotMul 1", "bodyMul 1"}) player->game.say("set " + demon + part);
    }
    auto shoot = [&](const std::string& before) {
        auto hits = [&] {    // it may be on its way to somebody else
            const Vector3 place = bob.place("Monster_Boss(copy)");
            bob.game.ask(formatText("face {0},{1},{2}", place.x, place.y + 1, place.z));
            bob.press("Mouse0");
            return bob.game.ask("until " + demon + "_localDamage != " + before + " 0.5").starts_with("ok");
        };
        EXPECT_TRUE(soon(hits));
        return std::stoi(bob.game.say("get " + demon + "_localDamage"));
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
    for (const char* name : {"ann", "bob", "cid", "dan"}) join(name);
    auto all = [&](const std::string& state) {
        for (auto& player : players) EXPECT_EQ(wave(*player), state);
    };
    for (int beaten = 0; beaten < 10; ++beaten) {
        if (beaten == 3) {    // while monsters come
            ASSERT_TRUE(isHunted(*players.front()));
            players.erase(players.begin());
            ASSERT_TRUE(isHunted(*players.front()));
        }
        winWave();
        if (beaten == 5) players.erase(players.begin());    // right after the wave
        if (beaten == 7) {                                  // before the next one
            players.front()->game.say("wait 9");
            players.erase(players.begin());
        }
        clear();
        players.front()->game.say("until Battle:Survival.survivalWaveNum " + std::to_string(beaten + 1) + " 20");
        all("1 " + std::to_string(beaten + 1));
    }
    players.front()->game.say("until siege/pause:object.active false 25");
    ASSERT_TRUE(isHunted(*players.front()));
}

TEST_F(SiegeLong, AMateBringsTheFallenBackAndItIsLostOnceNobodyLives) {
    Player &ann = join("ann"), &bob = join("bob");
    winWave();
    clear();
    ann.stand("36,8.1,32", 0, 0);
    bob.stand("40,8.1,32", 0, 0);
    ann.awaitSightOf(bob);
    bob.die();
    ann.game.say("until " + ann.copyOf(bob) + ":PlayerScript.dead true 3");
    ann.walk(ann.placeOf("Revive(copy)"));
    bob.game.say("until " + bob.own + ":PlayerScript.dead false 6");

    ann.stand("20,10.1,26", 0, 0);    // too far away to help
    ann.game.say("until siege/pause:object.active false 25");
    for (Player* player : {&ann, &bob}) player->die();
    for (Player* player : {&ann, &bob}) EXPECT_THAT(player->readResults(), HasSubstr("WAVE 2"));
}

TEST_F(SiegeLong, NobodyIsSafeWhereNoWayLeads) {
    Player& ann = join("ann");
    ann.stand("46,10.5,31", 180, 0);    // on the fountain
    ann.game.say("call NetworkObject(copy)[1] SpawnMonster Monster_Zombie 46,8.1,24 0");
    ann.awaitHarm(plenty, 20);
}
