#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

using namespace tess;
using fight::Player;

namespace {

constexpr int plenty = 900;    // health that outlasts any one hit

// Three players on slow lines: one uses everything, one suffers it, one only looks on.
class ArsenalLong : public fight::Battles {
protected:
    ArsenalLong() : Battles(0.08) {}

    // The health that the victim has lost some seconds after the attack.
    static int lossOf(Player& victim, const std::function<void()>& attack, float seconds) {
        victim.set("health", plenty);
        attack();
        victim.game.say("wait " + std::to_string(seconds));
        return plenty - victim.health();
    }
    // The same where something must hit him first.
    static int lossAfterHit(Player& victim, const std::function<void()>& attack, float seconds) {
        return lossOf(
            victim,
            [&] {
                attack();
                victim.awaitHarm(plenty);
            },
            seconds);
    }
    // He runs across the road, over what lies there.
    static int lossOnTheWay(Player& victim, const std::string& thing, float seconds) {
        victim.jump("26,8.1,38");
        victim.face(thing);
        const int loss = lossAfterHit(victim, [&] { victim.game.say("press W"); }, seconds);
        victim.game.say("release W");
        return loss;
    }
};

struct Weapon {
    int number, damage;
    bool bursts = false, isForSnipers = false;
};

}

TEST_F(ArsenalLong, EachWeaponHurtsOnce) {
    Player &ann = meet("ann"), &bob = meet("bob"), &cid = meet("cid");
    for (auto& player : players) player->arrive(3);
    cid.stand("67,7.6,44", 0, 0);

    const Weapon weapons[] = {
        {8, 55},        {9, 60},        {10, 50},       {11, 75},  {1, 20},  {12, 45}, {13, 15}, {3, 22},
        {4, 24},        {15, 35},       {2, 120},       {14, 200}, {16, 10}, {19, 60}, {20, 30}, {5, 90, false, true},
        {6, 150, true}, {7, 120, true}, {17, 200, true}};
    int suffered = plenty, lives = 0;
    for (const Weapon& weapon : weapons) {
        if (suffered + weapon.damage >
            500) {    // others report the death of an avatar that takes more than anybody survives
            bob.die();
            bob.rise();
            suffered = 0;
            ++lives;
        }
        ann.set("health", plenty);
        if (weapon.bursts) {
            ann.stand("26,8.1,32", 90, -4);
            bob.stand("35,8.1,32", 270, 0);
            ann.game.say("call " + ann.own + " ChangeWeapon " + std::to_string(weapon.number) + " -1");
            ann.awaitSightOf(bob);
            ann.awaitTrustOf(bob);
        } else {
            ann.aimAt(bob, weapon.number);
            ann.set("rotationY", -20);
        }
        if (weapon.isForSnipers) ann.press("Mouse1");    // from the hip it may miss at any distance
        const std::string clip = "clips[" + std::to_string(weapon.number) + "]";
        const int rounds = std::stoi(ann.get(clip));
        const int loss = lossAfterHit(
            bob,
            [&] {
                ann.shoot();
                if (weapon.number != 7) return;
                ann.game.say("wait 1");    // the shell rolls on; its fuse burns for two seconds
                bob.jump(ann.placeOf("Shell_Launcher(copy)"));
            },
            0.7f);
        const int shots = std::max(1, rounds - std::stoi(ann.get(clip)));
        EXPECT_LT(loss, shots * weapon.damage * 3 / 2) << "weapon " << weapon.number;    // a pellet may hit the head
        EXPECT_GE(loss, shots * weapon.damage * 6 / 10) << "weapon " << weapon.number;
        suffered += loss;
        if (weapon.number != 16) continue;
        EXPECT_EQ(bob.get("freezed"), "true");
        EXPECT_EQ(cid.game.say("get " + cid.copyOf(bob) + ":PlayerScript.freezed"), "true");
        bob.game.say("until " + bob.own + ":PlayerScript.freezed false 3");
    }
    EXPECT_EQ(bob.get("deadTimes"), std::to_string(lives));
    constexpr int gunOfBosses = 21;
    ann.aimAt(bob, gunOfBosses);
    EXPECT_EQ(lossOf(bob, [&] { ann.shoot(); }, 1), 0) << "nobody can have it in this battle";
}

TEST_F(ArsenalLong, EachItemDoesWhatItSays) {
    Player &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");
    for (Player* player : {&ann, &bob, &cid}) {
        player->chooseTeams();
        player->game.click(player == &bob ? "blueJoin" : "redJoin");
    }
    for (Player* player : {&ann, &bob, &cid}) player->arrive(3);
    // flash, gas, land mine, laser mine, charge, trap
    const int items[] = {2, 3, 4, 5, 6, 8};
    for (size_t i = 0; i < std::size(items); ++i) {
        const std::string slot = "set Inventory:InventoryScript.fastInventar[" + std::to_string(i + 3) + "].";
        ann.game.say(slot + "Type 3");
        ann.game.say(slot + "Num " + std::to_string(items[i]));
        ann.game.say("set Profile:GameParamsScript.inventarItems[" + std::to_string(items[i]) + "] 3");
    }
    ann.game.say("set Inventory:InventoryScript.fastInventar[9].Type 7");
    ann.game.say("set Inventory:InventoryScript.fastInventar[9].Num 1");
    ann.game.say("set Profile:GameParamsScript.inventarSpecItems[1] 1");
    ann.rise();
    auto use = [&](int item, bool isTrusted = true) {
        const auto slot = std::ranges::find(items, item) - items + 3;
        if (isTrusted) awaitTrust(ann);
        ann.game.say("wait 2.1");    // all items rest for a while
        ann.game.say("call " + ann.own + " ChoseFastInventar " + std::to_string(slot));
    };
    auto isGone = [&](const char* device) {
        for (Player* player : {&ann, &bob, &cid}) player->game.awaitEndOf(device);
    };

    const char* armed = "wait 3.5";    // until a device that was just put down works

    // Mines know a friend, and set each other off.
    ann.stand("26,8.1,32", 90, 0);
    use(4);
    const std::string mine = ann.placeOf("Dev_Mine(copy)");
    ann.stand("28,8.1,32", 90, 0);
    use(4);
    ann.stand("20,10.1,26", 90, 0);
    ann.game.say(armed);
    EXPECT_EQ(lossOf(cid, [&] { cid.walk(mine); }, 1), 0);
    cid.jump("20,10.1,38");
    EXPECT_EQ(lossOnTheWay(bob, mine, 1.5f), 2 * 190);
    isGone("Dev_Mine(copy)");

    // A trap holds whom it has caught.
    bob.rise();
    ann.stand("26,8.1,32", 90, 0);
    use(8);
    ann.game.say(armed);
    EXPECT_EQ(lossOnTheWay(bob, ann.placeOf("Dev_Trap(copy)"), 1), 70);
    EXPECT_EQ(bob.get("freezed"), "true");
    bob.game.say("until " + bob.own + ":PlayerScript.freezed false 5");

    ann.stand("26,8.1,32", 90, 0);
    use(6);
    const std::string charge = ann.placeOf("Dev_TNT(copy)");
    ann.stand("20,10.1,26", 90, 0);
    EXPECT_EQ(lossAfterHit(bob, [&] { bob.jump(charge); }, 1), 260);
    isGone("Dev_TNT(copy)");

    // The beam of a laser mine on the wall of the barn.
    bob.rise();
    ann.stand("26.5,8.1,28", 180, -15);
    use(5);
    ann.stand("9,10.1,34", 90, 0);
    ann.game.say(armed);
    EXPECT_EQ(lossOnTheWay(bob, "26.5,8.1,27", 1), 190);
    isGone("Dev_LaserMine(copy)");

    // A turret fires at foes alone.
    cid.stand("30,8.1,31", 90, 0);
    bob.stand("20,10.1,38", 90, 0);
    ann.stand("26,8.1,32", 90, 0);
    awaitTrust(ann);
    ann.game.say("wait 2.1");
    ann.game.say("call " + ann.own + " ChoseFastInventar 9");
    bob.game.say("until Dev_Turret(copy):PlacedDevice.team 0 5");
    EXPECT_EQ(lossOf(cid, [] {}, 3), 0);
    cid.stand("20,10.1,26", 90, 0);
    EXPECT_GT(lossAfterHit(bob, [&] { bob.jump("36,8.1,32"); }, 0), 0);
    ann.game.say("call Dev_Turret(copy) Remove");
    isGone("Dev_Turret(copy)");

    // Gas hurts dose by dose, and ends. Others see it as soon as its thrower could have walked there.
    bob.rise();
    ann.stand("67,7.6,46", 0, -85);
    use(3, false);
    bob.game.say("until Cloud(copy):object.active true 20");
    const std::string cloud = bob.placeOf("Cloud(copy)");
    const int doses = lossOf(bob, [&] { bob.jump(cloud); }, 8) / 14;
    EXPECT_GE(doses, 4);
    EXPECT_LE(doses, 9);
    EXPECT_EQ(lossOf(bob, [] {}, 2), 0);

    ann.stand("26,8.1,32", 90, -40);
    bob.stand("36,8.1,32", 270, -10);
    use(2);
    bob.game.say("until " + bob.own + ":PlayerEyes.blindUntil != 0 10");

    // A player who comes back keeps his placed devices, until his next life begins.
    use(4);
    bob.game.say("until Dev_Mine(copy):MinaScript.team 0 5");
    ann.loseConnection();
    ann.arrive(3);
    bob.placeOf("Dev_Mine(copy)");
    ann.rise();
    isGone("Dev_Mine(copy)");
}
