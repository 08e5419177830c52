/*
 * Plays one infection round with six clients and measures what each card changes, mostly against
 * fay, who wears none. The fixture's begin makes the accounts, hands out the cards and starts the
 * battle; after that join moves players between the sides, and meet puts one or two of them on a
 * fixed spot away from the rest. The measuring helpers call meet first, so every trial starts from
 * the same place with full health. The sides change within the one round, so the order of the
 * trials matters.
 */
#include "tests/running/Fighter.h"

using namespace tess;

namespace {

// By their numbers.
enum Card {
    // The order is data: begin sends card * 5 + 5 to the server, so skin, being 4, goes out as 25.
    // A new card in the middle would shift all that follow.
    wind,
    cloud,
    sprint,
    grenadier,
    skin,
    clips,
    hand,
    landing,
    hat,
    arm,
    springs,
    rounds,
    quick,
    vest,
    immune,
    swing,
    wall,
    back
};
constexpr int zombies = 0, people = 1, pistol = 1;

// Somebody in an infection, whose cards are all of the top level.
struct Wearer : fight::Player {
    Wearer(const ServerProcess& server, int account)
        : Player(std::make_unique<RunningGame>(
              "Entry", std::vector<std::string>{"--server", server.address(""), "--settings",
                                                (server.folder / std::to_string(account)).string()})) {}

    void join(int team) {
        game.say("call " + own + " SendSetTeam " + std::to_string(team) + " false false false false");
        await("team", team);
        for (Wearer* other : everybody) other->learn(get("onlineId"), team);
        // Without this the hits measured right after a change of side might not count.
        game.say("call " + own + " EndInvulnerability");
        set("health", 1000);
    }
    // Other clients believe nobody who turns into a human in the middle of a round.
    void learn(const std::string& id, int team) {
        // Changes only this client's copy of the other player, not the player himself; join
        // therefore calls it for everybody.
        game.say("set " + otherNamed(id) + ":PlayerScript.team " + std::to_string(team));
    }
    inline static std::vector<Wearer*> everybody;
    void take(int weapon) { game.say("call " + own + " ChangeWeapon " + std::to_string(weapon) + " -1"); }
};

class CardBattleLong : public testing::Test {
protected:
    // In a room without bots, so that nobody else hurts anybody.
    void begin(const std::vector<std::pair<int, std::vector<Card>>>& wearers) {
        const int count = static_cast<int>(wearers.size());
        for (int account = 1; account <= count; ++account) {
            // Each newcomer leaves at the end of his turn. Because they come one by one, the
            // server numbers them from 1 upwards, which the commands below rely on, and the folder
            // named by the number brings the same account back later.
            Wearer newcomer(server, account);
            newcomer.game.click("guest");
            newcomer.goHome();
        }
        for (int account = 1; account <= count; ++account) {
            const auto& [character, cards] = wearers[static_cast<size_t>(account - 1)];
            auto give = [&](const std::string& thing) { server.command("set " + std::to_string(account) + ' ' + thing); };
            give("k" + std::to_string(character) + " 1"), give("character " + std::to_string(character)), give("w3 1");
            // Each character has four places of his own, counted from 1. Character 1 starts at x5,
            // so bob's hat, card 8, becomes "x5 45".
            int place = character * 4;
            for (Card card : cards) give("x" + std::to_string(++place) + ' ' + std::to_string(card * 5 + 5));
            players.push_back(std::make_unique<Wearer>(server, account));
            Wearer::everybody.push_back(players.back().get());
        }
        const std::string profile = "set Profile:GameParamsScript.";
        for (auto& player : players) {
            player->goHome();
            player->game.say(profile + "glory 100");
        }
        // Leaves only the first event possible, in the game that creates the room.
        for (const char* chance : {"[0] 100", "[1] 0", "[2] 0"}) players[0]->game.say(profile + "chancToEvent" + chance);
        DrivenGame& first = players[0]->game;
        first.say("call UI createPrivate Room 10 3 sesame false");
        first.say("until start:object.active true 20");
        for (size_t i = 1; i < players.size(); ++i) {
            DrivenGame& game = players[i]->game;
            game.say("call UI Connect");
            // The inner command answers with the value it waited for, so the name of the room goes
            // straight into the order to join it.
            game.say("call UI joinRoom " + game.say("until UI:OnlineManager.rooms[0].name != nothing 20") + " sesame");
        }
        first.await("get all/head/count:Label.text", std::to_string(count) + " / 12");
        first.click("start");
        for (auto& player : players) player->arrive(count);
        first.await("call Battle state", "2", 60);
    }
    // Nobody else is near who could be hit or hit somebody.
    void meet(std::initializer_list<Wearer*> two) {
        // The number grows for the chosen ones too, so everybody has his own spot aside, three
        // apart: 7 for the first player, 22 for the sixth.
        int place = 4;
        for (auto& other : players) {
            place += 3;
            if (std::ranges::find(two, other.get()) == two.end()) other->stand(std::to_string(place) + ",8.6,12");
        }
        // The first one named stands at z 20 and looks along z at the second, 1.5 further on; hit
        // names the attacker first for that reason. There is room for two at most.
        const char* places[] = {"20,2.6,20", "20,2.6,21.5"};
        size_t next = 0;
        for (Wearer* one : two) one->stand(places[next++]);
        for (Wearer* one : two) {
            for (Wearer* other : two) {
                if (one != other) one->awaitTrustOf(*other);
            }
        }
        // Comes last, so that nothing suffered on the way is counted in the trial.
        for (Wearer* one : two) one->set("health", 1000);
    }
    // The health that one hit costs.
    int hit(Wearer& attacker, int weapon, Wearer& victim, int pitch = 0) {
        attacker.take(weapon);
        meet({&attacker, &victim});
        attacker.set("rotationY", pitch);
        attacker.shoot();
        victim.awaitHarm(1000);
        return 1000 - victim.health();
    }

    // Declared before the players, so it outlives their games.
    ServerProcess server;
    std::vector<std::unique_ptr<Wearer>> players;
};

}

TEST_F(CardBattleLong, CardsWorkForThoseWhomTheyAreFor) {
    begin({{0, {skin, rounds, landing}},
           {1, {hat, clips, springs}},
           {2, {vest, quick, swing}},
           {3, {wall}},
           {0, {arm, back}},
           {0, {}}});
    Wearer &ann = *players[0], &bob = *players[1], &cid = *players[2];
    Wearer &dan = *players[3], &eve = *players[4], &fay = *players[5];
    dan.join(zombies);    // the round ends when one side is empty
    for (Wearer* other : {&ann, &bob, &cid, &eve, &fay}) other->join(people);

    constexpr int body = -20, knife = 8, healed = 9;    // a zombie's wounds close meanwhile
    meet({&fay, &dan});
    // These two are the measures for the cards below: a shot at the height of the head and a knife
    // blow to the body. If head were 40, sharp rounds would have to cost 50, give or take healed.
    const int head = hit(fay, pistol, dan), blow = hit(fay, knife, dan, body);
    EXPECT_NEAR(hit(ann, pistol, dan), head * 1.25, healed) << "sharp rounds";
    EXPECT_NEAR(hit(eve, knife, dan, body), blow * 1.4, healed) << "a strong arm";
    bob.join(zombies), cid.join(zombies);
    EXPECT_NEAR(hit(fay, pistol, bob), head * 0.6, healed) << "a helmet";
    // Each hit sets its own scene, so it does not matter which of the two runs first. Bob's helmet
    // plays no part, as both shots go at the body.
    EXPECT_LT(hit(fay, pistol, cid, body), hit(fay, pistol, bob, body)) << "a vest";

    auto strikeBetween = [&](Wearer& zombie) {
        meet({&zombie});
        // The two stand 0.8 to the left and right of the line of sight and 1.3 ahead. An ordinary
        // strike passes between them, while a wide one reaches both.
        fay.stand("19.2,2.6,21.3"), ann.stand("20.8,2.6,21.3");
        fay.set("health", 1000), ann.set("health", 1000);
        for (Wearer* human : {&fay, &ann}) zombie.awaitSightOf(*human), zombie.awaitTrustOf(*human);
        zombie.shoot();
        zombie.game.say("wait 0.8");    // whoever it hits has lost health by then
        return (fay.health() < 1000) + (ann.health() < 1000);
    };
    EXPECT_EQ(strikeBetween(dan), 0);
    EXPECT_EQ(strikeBetween(cid), 2) << "a wide swing";
    meet({&bob, &fay});
    // Nobody strikes here: standing beside bob, a zombie of character 1, has to be enough.
    fay.awaitHarm(1000);    // in a toxic cloud

    bob.join(people), cid.join(people);
    auto inReserve = [](Wearer& who) { return std::stoi(who.get("bullets[2]")); };
    EXPECT_EQ(inReserve(bob), inReserve(fay) + 50) << "spare clips";
    EXPECT_EQ(std::stoi(ann.get("maxHealth")), std::stoi(fay.get("maxHealth")) + 50) << "a thick skin";
    auto roundsIn = [&](float seconds, Wearer& who) {
        meet({&who});
        // Loads the pistol first, so that rounds missing from earlier trials do not shorten this
        // one.
        who.take(pistol), who.press("R"), who.await("rechargingWeapon", "false");
        auto loaded = [&] { return std::stoi(who.get("clips[1]")); };    // in the pistol
        const int before = loaded();
        who.hold("Mouse0", seconds);
        return before - loaded();
    };
    EXPECT_GT(roundsIn(2.6f, cid), roundsIn(2.6f, fay)) << "quick hands";
    auto fall = [](Wearer& who) {
        who.set("health", 1000);
        // Waits for the flight before the landing; the "true" from before he was lifted would
        // otherwise end the trial at once.
        who.stand("4,22,40"), who.await("grounded", "false"), who.await("grounded", "true");
        return 1000 - who.health();
    };
    EXPECT_NEAR(fall(ann), fall(fay) * 0.25, 4) << "a soft landing";

    // Beside a wall, holding the key.
    auto jump = [&](Wearer& who) {
        meet({&who});
        who.set("rotationX", 90), who.hold("W", 0.8f);
        who.game.say("press W"), who.game.say("press Space");
        float top = 0;
        // Takes the highest of twenty looks over about 1.2 seconds, since the top of a jump falls
        // between commands.
        for (int i = 0; i < 20; ++i) who.game.say("wait 0.06"), top = std::max(top, who.place(who.own).y);
        who.game.say("release Space"), who.game.say("release W");
        return top;
    };
    const float usual = jump(fay);
    EXPECT_GT(jump(bob), usual + 0.3f) << "springs";
    EXPECT_GT(jump(dan), usual + 0.3f) << "a wall runner";

    // X uses the skill of the character and not of a card: begin gave nobody the cards wind,
    // cloud, sprint or grenadier. Fay is character 0, cid 2 and dan 3.
    fay.set("health", 20), fay.press("X");
    ASSERT_TRUE(soon([&] { return fay.health() >= 42; })) << "a second wind";
    auto run = [&](Wearer& who, bool skill) {
        meet({&who});
        if (skill) who.press("X");
        who.hold("W", 1.2f);
        return who.place(who.own).z;
    };
    const float far = run(cid, false);
    EXPECT_GT(run(cid, true), far + 1) << "a sprint";
    // Bob changes first, because dan is the only zombie left and his side must not become empty.
    bob.join(zombies), dan.join(people);
    meet({&dan, &bob});
    // Moves bob from 1.5 to 6 away from dan, once the two already trust each other's places.
    bob.stand("20,2.6,26");
    dan.press("X");
    ASSERT_TRUE(soon([&] { return bob.health() < 950; })) << "a grenadier";

    auto away = [&](Wearer& who) {
        who.join(zombies);
        meet({&ann, &who});
        // Has to follow meet, which sets the health back to 1000. With 1 left, a single shot
        // kills.
        who.set("health", 1);
        ann.take(pistol), ann.shoot();
        who.await("dead", "true");
        int tries = 0;
        // Counts how often E is pressed until he lives again, and gives up after 100 so that a
        // player who stays dead cannot hang the test.
        for (; who.get("dead") == "true" && tries < 100; ++tries) who.press("E"), who.game.say("wait 0.1");
        who.join(people);
        return tries;
    };
    const int usually = away(fay);
    EXPECT_LT(away(eve), usually) << "a fast return";
}
