#include "tests/net/Proxy.h"
#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <memory>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

namespace {

// Players in a battle of Yard, each behind a slow line of his own, and things that not all of them can have.
class SharedThingsLong : public testing::Test {
protected:
    Player& enter(const std::string& name) {
        lines_.push_back(std::make_unique<Proxy>(server_.port()));
        lines_.back()->setDelay(0.08);
        Player& player = *players.emplace_back(std::make_unique<Player>(server_, name, lines_.back()->address()));
        player.play();
        player.arrive(static_cast<int>(players.size()));
        return player;
    }

    static std::string idOf(Player& player) { return player.get("onlineId"); }
    // The network ids of those who sit in it, as that player sees it.
    static std::string seats(Player& player) {
        std::string ids;
        const std::string drivers = player.game.say("get Car:SimpleCarScript.driversGO");    // [#Player(copy)[2], ]
        for (size_t at = drivers.find('#'); at != std::string::npos; at = drivers.find('#', at + 1)) {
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
        for (auto& player : players) {
            for (int tries = 0; tries < 100 && seats(*player) != wanted; ++tries) player->game.say("wait 0.1");
            EXPECT_EQ(seats(*player), wanted);
        }
    }
    static Vector3 carOf(Player& player) {
        Vector3 place;
        std::sscanf(player.game.say("get Car:object.position").c_str(), "%f %f %f", &place.x, &place.y, &place.z);
        return place;
    }
    void expectSamePlace() {
        players.back()->game.say("wait 2");
        for (auto& player : players) EXPECT_LT(glm::distance(carOf(*player), carOf(*players.front())), 0.3f);
    }
    // He stands beside the car, looks at it and presses the key.
    static void useCar(Player& player) {
        const Vector3 car = carOf(player);
        player.stand(std::to_string(car.x) + ',' + std::to_string(car.y + 0.5f) + ',' + std::to_string(car.z + 2.2f), 180,
                     -20);
        player.game.say("wait 0.3");
        player.press("F");
    }

    std::vector<std::unique_ptr<Player>> players;

private:
    ServerProcess server_;
    std::vector<std::unique_ptr<Proxy>> lines_;
};

}

TEST_F(SharedThingsLong, AllSeeTheSameSeatsAndWrecks) {
    Player &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");
    const std::string first = idOf(ann) + ' ', second = idOf(bob) + ' ';
    useCar(ann);
    expectSeats(first);
    useCar(bob);
    expectSeats(first + second);
    useCar(cid);    // there is no place for him
    expectSeats(first + second);

    const Vector3 before = carOf(cid);
    ann.game.say("press W");
    cid.game.say("wait 0.6");
    ann.game.say("release W");
    ann.game.say("press S");
    ann.game.say("wait 0.4");
    ann.game.say("release S");
    cid.game.say("wait 2.5");
    EXPECT_GT(glm::distance(carOf(cid), before), 1.5f);
    expectSamePlace();

    Player& dan = enter("dan");
    expectSeats(first + second);
    expectSamePlace();
    bob.press("F");
    expectSeats(first);
    bob.game.say("wait 0.3");
    EXPECT_EQ(bob.get("grounded"), "true");

    // The master, who drives, loses his line.
    players.erase(players.begin());
    expectSeats("");
    useCar(cid);
    expectSeats(idOf(cid) + ' ');
    bob.game.say("cut 7");    // he has to learn who sits there
    bob.game.say("until Battle:BattleControllerScript.isReconnecting true 10");
    bob.game.say("until Battle:BattleControllerScript.isReconnecting false 20");
    expectSeats(idOf(cid) + ' ');
    cid.press("F");
    expectSeats("");

    for (auto& player : players) player->game.say("set Car:SimpleCarScript.health 50");
    const Vector3 car = carOf(dan);
    dan.stand(std::to_string(car.x + 4) + ",8.1," + std::to_string(car.z), 270, -20);
    dan.game.say("call " + dan.own + " ChangeWeapon 5 -1");
    dan.game.say("wait 5");    // until he could have walked there; before that, others take no hit from him
    dan.press("Mouse0");
    for (auto& player : players) player->game.say("until Car:SimpleCarScript.isDead true 5");
    Player& eve = enter("eve");
    eve.game.say("until Car:SimpleCarScript.isDead true 5");
    expectSamePlace();
}

TEST_F(SharedThingsLong, TwoWhoReachForAThingDontBothGetIt) {
    Player &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");
    constexpr int revolver = 12;
    ann.stand("65,7.6,30", 270, 0);
    ann.game.say("call " + ann.own + " GetNewWeapon " + std::to_string(revolver) + " 10 -1");    // her pistol falls down
    ann.game.say("wait 0.3");
    ann.stand("60,7.6,30", 90, 0);
    bob.stand("64.4,7.6,30", 90, 0);
    cid.stand("65.6,7.6,30", 270, 0);
    cid.game.say("wait 1.5");    // nobody takes it up at once
    const int before = std::stoi(bob.get("bullets[1]"));
    for (Player* player : {&bob, &cid}) player->game.say("press E");
    cid.game.say("wait 1");
    EXPECT_NE(std::stoi(bob.get("bullets[1]")) > before, std::stoi(cid.get("bullets[1]")) > before);
    for (auto& player : players) EXPECT_THAT(player->game.ask("find WeaponDrop(copy)"), HasSubstr("error"));
}
