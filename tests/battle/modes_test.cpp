#include "engine/app/FieldPath.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "game/battle/CaptureTheFlagController.h"
#include "game/battle/FlagScript.h"
#include "game/battle/Survival.h"
#include "game/battle/TeamShooterController.h"
#include "game/battle/missionGoals.h"
#include "game/battle/weaponsOnMap.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/hud/HUDKills.h"
#include "game/mapobjects/GasDamageScript.h"
#include "game/mapobjects/LukeExit.h"
#include "game/player/PlayerScript.h"
#include "game/referee/PublishedState.h"
#include "game/rules/DamageMessage.h"
#include "game/rules/openTurn.h"
#include "game/rules/standing.h"
#include "game/weapons/WeaponWorld.h"
#include "tests/battle/StillBattle.h"

#include <set>

using namespace tess;

namespace {

class OrderListener : public BattleListener {
    COMPONENT(OrderListener, BattleListener)

public:
    std::string order;
    void orderGiven(const std::string& what) override { order = what; }
};
void OrderListener::describe(Describe<OrderListener>&) {}

// An avatar of which only this much matters.
class Figure : public Pawn {
    COMPONENT(Figure, Pawn)

public:
    int hits = 0, exits = 0;
    bool isConnected = true;
    void LukeExit() { ++exits; }
    void ApplyDamage(const Asset<DamageMessage>&) { ++hits; }
    Presence presence() const override { return isConnected ? Pawn::presence() : Presence::lost; }
};
void Figure::describe(Describe<Figure>& figure) {
    figure.method("ApplyDamage", &Figure::ApplyDamage).method("LukeExit", &Figure::LukeExit);
}

class Modes : public StillBattle {
protected:
    void place(const char* tag, Vector3 position) {
        Object& made = object(tag);
        made.setTag(tag);
        made.transform().setPosition(position);
    }
};

}

TEST_F(Modes, NewcomersKeepTheSidesEven) {
    using Member = TeamControllerBase::Member;
    const Member red{0}, blue{1}, none{}, strong{1, 900};
    EXPECT_EQ(TeamControllerBase::teamOf(3, {red, none, none, none}, 200), 1);
    EXPECT_EQ(TeamControllerBase::teamOf(2, {red, none, none, none}, 200), 0);
    EXPECT_EQ(TeamControllerBase::teamOf(3, {red, red, blue, none}, 200), 1);
    EXPECT_EQ(TeamControllerBase::teamOf(3, {red, red, strong, none}, 200), 1) << "no rank leaves a player alone";
    EXPECT_EQ(TeamControllerBase::teamOf(2, {Member{0, 900}, blue, none}, 200), 1);
    EXPECT_EQ(TeamControllerBase::teamOf(2, {red, blue, none}, 200), 0);
    EXPECT_EQ(TeamControllerBase::teamOf(1, {blue, none}, 200), 0) << "a side without anybody comes first";
}

TEST_F(Modes, EqualPlayersShareTheirPlace) {
    for (int frags : {2, 2, 1, 0}) {
        PlayerInfo& row = battle->playersInfo.emplace_back();
        row.onlineId = static_cast<int>(battle->playersInfo.size()) - 1;
        row.Frags = frags;
    }
    std::vector<std::pair<size_t, bool>> places;
    for (int id = 0; id < 4; ++id) places.emplace_back(standingOf(id).place, standingOf(id).isShared);
    EXPECT_EQ(places, (std::vector<std::pair<size_t, bool>>{{0, true}, {0, true}, {2, false}, {3, false}}));
}

TEST_F(Modes, ALifeBeginsWithAnOpenView) {
    auto box = [&](Vector3 centre, Vector3 size) {
        Object& made = object("box");
        made.transform().setPosition(centre);
        made.add<BoxCollider>().setSize(size);
    };
    box({0, -0.5f, 0}, {30, 1, 30});
    box({0, 0.5f, 3}, {10, 1, 1});    // as low as a fence
    box({5, 1, 0}, {1, 2, 30});
    auto wayFrom = [](Vector3 feet, float turn) { return openTurn(feet, rotationAbout(up, turn)) * forward; };
    EXPECT_LT(wayFrom(zero, 0).x, -0.9f) << "away from the fence and the wall";
    EXPECT_GT(wayFrom({-12, 0, 0}, -90).x, -0.1f) << "not into the abyss";
    EXPECT_GT(wayFrom({-12, 0, -4}, 90).x, 0.9f) << "it was open";
}

TEST_F(Modes, LivesBeginFarFromTheOthers) {
    Object& holder = object("Rules");
    GameTypeControllerBase& rules = holder.add<GameTypeControllerBase>();
    EXPECT_EQ(rules.respawnPlace(), anywhere);
    for (float x : {0.f, 10.f, 20.f, 30.f}) place("Respawn", {x, 0, 0});
    avatar("ann", 0, {1, 0, 0});
    avatar("bob", 0, {29, 0, 0}).dead = true;
    std::set<float> places;
    for (int i = 0; i < 60; ++i) places.insert(rules.respawnPlace().x);
    EXPECT_EQ(places, (std::set{20.f, 30.f}));

    place("RespawnRed", {5, 0, 5});
    place("RespawnBlue", {6, 0, 6});
    TeamShooterController& teams = holder.add<TeamShooterController>();
    EXPECT_EQ(teams.findSpawnPos(0), Vector3(5, 0, 5));
    EXPECT_EQ(teams.findSpawnPos(1), Vector3(6, 0, 6));
    EXPECT_EQ(teams.findSpawnPos(2), anywhere);
}

TEST_F(Modes, ANewLifeBeginsWhereNobodyStands) {
    GameTypeControllerBase& rules = object("Rules").add<GameTypeControllerBase>();
    EXPECT_EQ(rules.placeFor(-1).position, anywhere);
    auto body = [&](Vector3 feet) {
        Object& made = object("body");
        made.setLayer(GameLayer::Player);
        made.transform().setPosition(feet);
        made.add<CharacterController>();
    };
    Object& floor = object("floor");
    floor.transform().setPosition({0, -0.5f, 0});
    floor.add<BoxCollider>().setSize({100, 1, 100});
    for (float x : {0.f, 10.f, 20.f}) place("Respawn", {x, 0, 0});
    world.tagged("Respawn").back()->transform().setRotation(rotationAbout(up, 90));
    body({0, 0, 0});
    body({10.3f, 0, 0});
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(rules.placeFor(-1).position.x, 20);
        EXPECT_EQ(rules.placeFor(-1).rotation, rotationAbout(up, 90));
    }
    body({20, 0, 0});
    for (int i = 0; i < 10; ++i) {
        const Vector3 found = rules.placeFor(-1).position;
        EXPECT_FALSE(physics::anyInCapsule(found + up * 0.7f, found + up * 1.4f, 0.35f)) << "beside a taken place";
        EXPECT_NEAR(found.y, 0, 1e-3f);
        EXPECT_TRUE(turnAt(found));
    }
    place("RespawnBlue", {30, 0, 0});
    battle->gameType = GameType::teams;
    EXPECT_EQ(rules.placeFor(1).position.x, 30);
    EXPECT_LT(rules.placeFor(0).position.x, 25) << "a side without places of its own takes any";
}

TEST_F(Modes, TheGameTypeSaysWhoSparesWhom) {
    GameTypeControllerBase& rules = object("Rules").add<GameTypeControllerBase>();
    struct Case {
        GameType type;
        bool spares, helps;
        const char* protectedPlaces;
    };
    for (auto [type, spares, helps, places] : {Case{GameType::shooter, false, false, "Respawn"},
                                               {GameType::teams, true, true, "RespawnBlue"},
                                               {GameType::captureTheFlag, true, true, "RespawnBlue"},
                                               {GameType::survival, true, true, ""}}) {
        battle->gameType = type;
        DamageMessage hit;
        hit.id_killer = 5;
        hit.team = 1;
        EXPECT_EQ(rules.spares(hit, 6, 1), spares) << int(type);
        EXPECT_EQ(rules.spares(hit, 5, 1), spares) << "by himself, " << int(type);
        hit.weaponType = WeaponType::Bot;
        EXPECT_TRUE(rules.spares(hit, 5, 1)) << "a turret spares its owner";
        EXPECT_EQ(rules.areMates(1, 1), helps) << int(type);
        EXPECT_FALSE(rules.areMates(0, 1));
        EXPECT_EQ(rules.protectedPlaces(1).text(), places);
    }
}

TEST_F(Modes, GasSparesOnlyMates) {
    object("Rules").add<GameTypeControllerBase>();
    constexpr int thrower = 1005, other = 1006;
    struct Case {
        GameType type;
        int teamOfGas, team, id;
        bool hurts;
    };
    for (const Case& c : {Case{GameType::shooter, -1, -1, other, true},
                          {GameType::shooter, -1, -1, thrower, true},
                          {GameType::teams, 1, 0, other, true},
                          {GameType::teams, 1, 1, other, false},
                          {GameType::teams, 1, 1, thrower, false}}) {
        battle->gameType = c.type;
        Object &cloud = object("Gas"), &body = object("Figure");
        auto source = make<DamageMessage>();
        source->id_killer = thrower;
        source->team = static_cast<int16_t>(c.teamOfGas);
        cloud.add<BoxCollider>().setTrigger(true);
        cloud.add<GasDamageScript>().SetDamageParam(source);
        body.add<CharacterController>();
        body.add<NetworkView>().id = c.id;
        Figure& figure = body.add<Figure>();
        figure.team = c.team;
        for (int i = 0; i < 3; ++i) frame(), physics::step();
        EXPECT_EQ(figure.hits > 0, c.hurts) << int(c.type) << " " << c.team << " " << c.id;
        destroy(cloud), destroy(body);
        frame();
    }
}

TEST_F(Modes, AHatchAlsoLetsOutWhoStoodOnItsLid) {
    Object &hatch = object("Hatch"), &body = object("Figure");
    hatch.add<BoxCollider>().setTrigger(true);
    LukeExit& exit = hatch.add<LukeExit>();
    body.setTag("Player");
    body.add<CharacterController>();
    const Figure& figure = body.add<Figure>();
    for (int state : {LukeExit::closed, LukeExit::open}) {
        exit.ChangeItemState(state);
        for (int i = 0; i < 3; ++i) frame(), physics::step();
        EXPECT_EQ(figure.exits > 0, state == LukeExit::open);
    }
}

TEST_F(Modes, ASiegePromisesAReturnWhileItGoesOn) {
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    Survival& siege = battle->object().add<Survival>();
    siege.setEnabled(false);
    auto enter = [&](int state) {
        PublishedState("state", "time").publish(state, 15);
        siege.UpdateState(realtime.room()->properties);
    };
    const PlayerScript& ann = avatar("ann", 1);
    avatar("bob", 1);
    Figure& bob = object("Bob").add<Figure>();
    battle->playersInfo[1].pp->avatar = bob;
    auto promises = [&] { return siege.teamOfNextLife(ann).has_value(); };
    battle->playersInfo[0].ps->dead = true;
    enter(Survival::wave);
    EXPECT_TRUE(promises()) << "bob fights on";
    bob.isConnected = false;
    EXPECT_TRUE(promises()) << "bob may come back";
    bob.dead = true;
    EXPECT_FALSE(promises()) << "the siege is lost";
    enter(Survival::prewave);
    EXPECT_TRUE(promises()) << "the next wave brings all back";
}

TEST_F(Modes, NoWaveBeginsWhileAllPlayersLieDead) {
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    battle->gameProcess = Battle::GameProcess::game;
    PlayerScript& ann = avatar("ann", 1);
    Survival& siege = battle->object().add<Survival>();
    PublishedState("state", "time").publish(Survival::prewave, 0);
    auto stateAfterAFrame = [&] {
        siege.UpdateState(realtime.room()->properties);
        frame();
        return realtime.room()->properties["state"].as<int>(0) & 7;
    };
    ann.dead = true;
    EXPECT_EQ(stateAfterAFrame(), Survival::prewave);
    ann.dead = false;
    EXPECT_EQ(stateAfterAFrame(), Survival::wave);
}

TEST_F(Modes, PeopleMissGunsOnlyWhereTheMapHasNone) {
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    avatar("ann", 1);
    avatar("bob", 1);
    for (float x : {0.f, 10.f, 20.f}) place("RespWeapons", {x, 0, 0});
    const FoundGuns guns;
    auto layOut = [&](Vector3 position) {
        WeaponWorld& weapon = object("gun").add<WeaponWorld>();
        weapon.transform().setPosition(position);
        WeaponWorld::weaponList.push_back(weapon);
        return guns.areMissing();
    };
    EXPECT_TRUE(layOut({0, 0, 0}));
    EXPECT_TRUE(layOut({10, -9, 0})) << "nobody gets there";
    EXPECT_FALSE(layOut({10, 0, 0}));
}

TEST_F(Modes, TheLostCountNowhere) {
    avatar("ann", 0);
    avatar("bob", 0).dead = true;
    avatar("eve", 1).escaped = true;
    PlayerScript& dan = avatar("dan", 1);
    dan.dead = true;
    EXPECT_TRUE(battle->count().isWipedOut(1));
    EXPECT_FALSE(battle->count().isWipedOut(0));
    EXPECT_EQ(battle->count().playing, 4);
    EXPECT_EQ(battle->count().escaped, 1);
    battle->playersInfo[0].pp->avatar = nullptr;
    EXPECT_TRUE(battle->count().isWipedOut(0)) << "one who isn't here saves nobody";
    EXPECT_EQ(battle->count().playing, 3);
}

TEST_F(Modes, TheNextMasterGoesOnWithThePublishedState) {
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    PublishedState master("s", "t"), next("s", "t");
    const auto any = [](int, float) { return PublishedState::Rule{60}; };
    EXPECT_FALSE(next.read(realtime.room()->properties, any));
    master.publish(2, 60, PublishedState::none, {{"round", 3}});
    const Table& room = realtime.room()->properties;
    EXPECT_EQ(room["s"].as<int>(0), 2 | 8);
    EXPECT_EQ(room["round"].as<int>(0), 3);
    EXPECT_TRUE(master.read(room, any));
    EXPECT_EQ(master.winner(), PublishedState::none);
    EXPECT_TRUE(next.read(room, any));
    EXPECT_FALSE(next.read(room, any)) << "nothing new";
    EXPECT_EQ(next.state(), 2);
    EXPECT_NEAR(master.secondsLeft(), 60, 1);

    PublishedState("state", "time", "nextwave").publish(3, 15);
    EXPECT_EQ(room["state"].as<int>(0), 3);
    EXPECT_NEAR(room["time"].as<double>(0), realtime.time(), 1);
    EXPECT_EQ(room["nextwave"].as<float>(0), 15);
}

TEST_F(Modes, ThereAreOrdersForSidesWithAFlag) {
    for (int team : {0, 1}) {
        Object& made = object("Flag");
        made.setTag("Flag");
        FlagScript& flag = made.add<FlagScript>();
        flag.setEnabled(false);
        flag.team = team;
        flag.flag = flag.flagBase = made;
    }
    OrderListener& screen = object("Hud").add<OrderListener>();
    battle->ps = avatar("ann", -1);
    battle->gameProcess = Battle::GameProcess::game;
    battle->gameEndTime = static_cast<int>(realTime()) + 600;
    battle->object().add<CaptureTheFlagController>().Initialize();
    frame();
    EXPECT_EQ(screen.order, "");
    battle->ps->team = 1;
    frame();
    EXPECT_EQ(screen.order, "Bring their flag to your own");
}

TEST_F(Modes, AnAccountPlaysOnceInARoom) {
    realtime.player().nickname = "ann";
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    NetworkPlayer bob("bob"), bobAgain("bob"), annAgain("ann");
    for (NetworkPlayer* other : {&bob, &bobAgain}) battle->SyncBot(*other, false);
    EXPECT_EQ(battle->currentNumPlayers, 3);
    EXPECT_EQ(battle->gameProcess, BattleControllerScript::GameProcess::start) << "others are no concern of this player";
    battle->SyncBot(annAgain, false);
    EXPECT_EQ(battle->gameProcess, BattleControllerScript::GameProcess::end);
    EXPECT_FALSE(realtime.room());
}

TEST_F(Modes, TheKillFeedNamesTheKillerOrTheCause) {
    Asset<Template> line;
    {
        auto root = std::make_unique<Object>("line");
        KilledItem& item = root->add<KilledItem>();
        item.label = root->addChild("left").add<Label>();
        item.label1 = root->addChild("right").add<Label>();
        item.icon = root->addChild("icon").add<tess::Sprite>();
        line = make<Template>(std::move(root));
    }
    Object& screen = object("Hud");
    HUDKills& feed = screen.add<HUDKills>();
    feed.itemTemplate = line;
    frame();
    battle->gameMode = GameMode::teams;
    battle->teamColor = {Color(1, 0, 0, 1), Color(0, 0, 1, 1)};
    battle->logColor = Color(1, 1, 1, 1);
    Localize::dead_himself = "himself";
    Localize::dead_by_zombie = "a zombie";
    Localize::survived = "got away";
    Localize::dead_by_nature = "an accident";
    PlayerScript &ann = avatar("ann", 0), &bob = avatar("bob", 1);
    struct Case {
        Ref<PlayerScript> killer;
        int weapon;
        std::string left, right;
        Color leftColor, rightColor;
    };
    const Color red = battle->teamColor[0], blue = battle->teamColor[1], white = battle->logColor;
    for (const Case& c :
         {Case{ann, 3, "ann", "bob", red, blue}, Case{bob, 3, "bob", Localize::dead_himself, blue, white},
          Case{{}, -4, "bob", Localize::dead_by_zombie, blue, white}, Case{{}, -10, "bob", Localize::survived, blue, white},
          Case{{}, -1, "bob", Localize::dead_by_nature, blue, white}}) {
        battle->ShowFrag(c.killer, bob, c.weapon);
        const KilledItem& item = *screen.getAllBelow<KilledItem>().back();
        EXPECT_EQ(item.label->text(), c.left);
        EXPECT_EQ(item.label1->text(), c.right);
        EXPECT_EQ(item.label->color(), c.leftColor);
        EXPECT_EQ(item.label1->color(), c.rightColor);
    }
}

TEST_F(Modes, AMonsterKilledByTwoPlayersCountsOnceInAMission) {
    Object& holder = object("Rules");
    holder.add<MissionKillMonstersInTime>().setEnabled(false);
    const Ref<PlayerScript> killer = avatar("ann", 1), helper = avatar("bob", 1);
    for (const Ref<PlayerScript>& player : {killer, helper}) holder.send("KilledMonster", player);
    for (const char* death : {"of that monster", "of a monster that nobody has killed"}) {
        holder.send("MonsterDead");
        EXPECT_EQ(readField("Rules:MissionKillMonstersInTime.monsterKilled"), "1") << death;
    }
}
