/*
 * Checks that the games of several players come to agree on things they share: the seats, place
 * and wreck of a car, a force field and a dropped weapon. Each test lets players meet, acts
 * through one game and then asks the others. Since news travels over slow lines, the helpers ask
 * again until the answers fit. Some players join late or lose their line, so a game also has to
 * learn a state whose changes it hasn't seen.
 */
#include "engine/base/format.h"
#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <memory>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

namespace {

// Players in a battle of Yard, on slow lines, and things that not all of them can have.
class SharedThingsLong : public fight::Battles {
protected:
    SharedThingsLong() : Battles(0.08) {}

    static std::string idOf(Player& player) { return player.get("onlineId"); }
    // The network ids of those who sit in it, as that player sees it.
    static std::string seats(Player& player) {
        std::string ids;
        const std::string drivers = player.game.say("get Car:SimpleCarScript.driversGO");    // [#Player(copy)[2], ]
        for (size_t at = drivers.find('#'); at != std::string::npos; at = drivers.find('#', at + 1)) {
            // The name runs up to the bracket that closes its number. In [#Player(copy)[2], ] the
            // ')' is at 13, so the search from 16 stops at the ']' there and leaves
            // "Player(copy)[2", which gets its bracket back below. An empty seat has no '#' and
            // adds nothing.
            const std::string avatar =
                drivers.substr(at + 1, drivers.find_first_of(",]", drivers.find(')', at) + 3) - at - 1);
            ids += player.game.say("get " + avatar +
                                   (avatar.find('[') != std::string::npos && avatar.back() != ']' ? "]" : "") +
                                   ":PlayerScript.onlineId") +
                   ' ';
        }
        return ids;
    }
    void expectSeats(const std::string& wanted) {
        // A failed ASSERT leaves just this helper, and the test goes on after the call.
        for (auto& player : players)
            ASSERT_TRUE(soon([&] { return seats(*player) == wanted; })) << seats(*player) << "instead of " << wanted;
    }
    static Vector3 carOf(Player& player) {
        player.game.say("until Car:object.active true 10");    // it comes when the battle begins
        return player.place("Car");
    }
    void expectSamePlace() {
        for (auto& player : players)
            ASSERT_TRUE(soon([&] { return glm::distance(carOf(*player), carOf(*players.front())) < 0.3f; }));
    }
    static void useCar(Player& player) {
        const Vector3 car = carOf(player);
        player.walk(formatText("{0},{1},{2}", car.x, car.y, car.z + 2.2f));
        player.use(player.placeOf("Car"));
    }
};

}

TEST_F(SharedThingsLong, AllSeeTheSameSeatsAndWrecks) {
    Player &ann = meet("ann"), &bob = meet("bob"), &cid = meet("cid");
    const std::string first = idOf(ann) + ' ', second = idOf(bob) + ' ';
    useCar(ann);
    expectSeats(first);
    useCar(bob);
    expectSeats(first + second);
    useCar(cid);    // there is no place for him
    expectSeats(first + second);

    const Vector3 before = carOf(cid);
    ann.hold("W", 0.6);
    ann.hold("S", 0.4);
    ASSERT_TRUE(soon([&] { return glm::distance(carOf(cid), before) > 1.5f; }));
    expectSamePlace();

    // Dan comes after the ride, so he has to be told the seats and the place of the car without
    // having seen them change.
    Player& dan = meet("dan");
    expectSeats(first + second);
    expectSamePlace();
    bob.press("F");
    expectSeats(first);
    bob.await("grounded", "true");

    // The master, who drives, loses his line.
    players.erase(players.begin());
    // Nothing from here on may use ann, whose player has been erased.
    expectSeats("");
    useCar(cid);
    expectSeats(idOf(cid) + ' ');
    bob.loseConnection();    // he has to learn who sits there
    expectSeats(idOf(cid) + ' ');
    cid.press("F");
    expectSeats("");

    // The health is lowered in each game, so that no copy of the car goes into the shot with more
    // than the others.
    for (auto& player : players) player->game.say("set Car:SimpleCarScript.health 50");
    const Vector3 car = carOf(dan);
    dan.stand(std::to_string(car.x + 4) + ",8.1," + std::to_string(car.z), 270, -20);
    dan.game.say("call " + dan.own + " ChangeWeapon 5 -1");
    for (Player* other : {&bob, &cid}) dan.awaitTrustOf(*other);
    dan.shoot();
    for (auto& player : players) player->game.say("until Car:SimpleCarScript.isDead true 5");
    // Eve joins after the shot and must still find a wreck.
    Player& eve = meet("eve");
    eve.game.say("until Car:SimpleCarScript.isDead true 5");
    expectSamePlace();
}

TEST_F(SharedThingsLong, ADriverWhoLosesHerLineDrivesOn) {
    Player &ann = meet("ann"), &bob = meet("bob");
    const std::string driver = idOf(ann) + ' ';
    useCar(ann);
    expectSeats(driver);
    ann.hold("W", 1.5);    // away from the place where the room has made the car
    // First bob alone watches, then cid too, who joins after the first return. Once met he stays,
    // so the pass without him has to come first.
    for (bool isWatched : {false, true}) {
        if (isWatched) meet("cid");    // her copy there hasn't seen her return before
        ann.line->cut();
        ann.awaitLoss();
        ann.awaitReturn();
        expectSeats(driver);
    }
    // The seat alone doesn't show that her keys still move the car, so bob has to see it go.
    const Vector3 before = carOf(bob);
    ann.hold("W", 0.6);
    ASSERT_TRUE(soon([&] { return glm::distance(carOf(bob), before) > 1; }));
}

TEST_F(SharedThingsLong, ACarStaysWhereItsDriverLeavesIt) {
    Player &ann = meet("ann"), &bob = meet("bob");
    const Vector3 before = carOf(ann);
    useCar(bob);
    expectSeats(idOf(bob) + ' ');
    // The ride of 1 and the wait of 2 end within the delay of 4, so the others haven't heard of
    // the ride when the delay is shortened.
    bob.line->setDelay(4);
    bob.hold("W", 1);
    bob.game.say("wait 2");      // until the car stands
    bob.line->setDelay(0.08);    // so the news of his ride and of its end arrive together
    bob.press("F");
    const Vector3 left = carOf(bob);
    // With more than 3 between start and end, a car found within 1.5 of the end can't have been
    // put back to its start.
    ASSERT_GT(glm::distance(left, before), 3);
    EXPECT_LT(glm::distance(carOf(bob), left), 1.5f) << "before he hears of others";
    expectSeats("");
    for (Player* player : {&ann, &bob}) EXPECT_LT(glm::distance(carOf(*player), left), 1.5f);
}

TEST_F(SharedThingsLong, AForceFieldGoesOutAlthoughItsPlayerHasGoneOn) {
    constexpr int ruins = 5;
    Player &ann = meet("ann", GameType::shooter, ruins), &bob = meet("bob", GameType::shooter, ruins);
    const std::string field = "CaveField:ActionAreaScript.status";
    bob.game.await("get " + field, "0");
    ann.stand("56,5.1,42");
    awaitTrust(ann);
    ann.use(ann.placeOf("CaveFieldStart"));
    bob.game.await("get " + field, "1");
    ann.stand("96,14.1,64");
    for (Player* player : {&ann, &bob}) player->game.await("get " + field, "0", 25);
    ann.game.say("call CaveField Command_On");
    ann.game.say("wait 2");
    EXPECT_EQ(bob.game.say("get " + field), "0") << "nobody stands there";
}

TEST_F(SharedThingsLong, TwoWhoReachForAThingDontBothGetIt) {
    Player &ann = meet("ann"), &bob = meet("bob"), &cid = meet("cid");
    constexpr int revolver = 12;
    ann.stand("65,7.6,30", 270, 0);
    for (Player* player : {&bob, &cid}) player->awaitTrustOf(ann);
    ann.game.say("call " + ann.own + " GetNewWeapon " + std::to_string(revolver) + " 10 -1");    // her pistol falls down
    ann.game.say("until WeaponDrop(copy):object.active true 5");
    const std::string gun = ann.restOf("WeaponDrop(copy)");
    // Ann goes five units away, while bob and cid stand four units to either side of where she let
    // the pistol fall.
    ann.stand("60,7.6,30", 90, 0);
    bob.stand("65,7.6,26", 0, 0);
    cid.stand("65,7.6,34", 180, 0);
    for (Player* player : {&bob, &cid}) {    // nobody takes it up at once
        player->awaitTrustOf(ann);
        player->walk(gun);
        player->game.say("until activity:object.active true 5");
    }
    // Bob's count stands for cid's as well, so both must start with the same number of bullets.
    const int before = std::stoi(bob.get("bullets[1]"));
    for (Player* player : {&bob, &cid}) player->game.say("press E");
    for (auto& player : players) player->game.awaitEndOf("WeaponDrop(copy)");
    // Two truth values differ when exactly one is true, so this fails if both got the bullets and
    // also if neither did.
    EXPECT_NE(std::stoi(bob.get("bullets[1]")) > before, std::stoi(cid.get("bullets[1]")) > before);
}
