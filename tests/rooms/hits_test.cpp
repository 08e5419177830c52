#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/layers.h"
#include "game/battle/BombController.h"
#include "game/battle/BombScript.h"
#include "game/battle/TeamShooterController.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/player/avatarRecord.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/BulletScript.h"
#include "game/weapons/FreezeBullet.h"
#include "game/weapons/MagicGrenade.h"
#include "game/weapons/MagicItem.h"
#include "game/weapons/MinaScript.h"
#include "game/weapons/NetGrenadeScript.h"
#include "game/weapons/WeaponWorld.h"
#include "game/weapons/ballistics.h"
#include "game/weapons/flights.h"
#include "game/world/ActionAreaScript.h"
#include "game/world/MapTrigger.h"
#include "game/world/WireScript.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

#include <thread>

using namespace tess;

namespace {

// Every name gives this template, so both clients have a copy of everything.
Asset<Template> avatars(const std::string& name) {
    auto root = std::make_unique<Object>(name);
    root->add<NetworkView>().mostOfMember = 9;
    if (name == "device") {
        root->add<Pawn>();
    } else if (name == "mine") {
        root->add<BoxCollider>();
        root->add<MinaScript>().activationTime = 0;
    } else if (name == "grenade") {
        root->add<NetGrenadeScript>();
    } else if (name == "flash") {
        root->add<NetFlashScript>();
    } else if (name == "WeaponDrop") {
        root->add<WeaponWorld>();
    } else if (name == "bomb") {
        BombScript& bomb = root->add<BombScript>();
        bomb.damage = 300;
        bomb.explosionRadius = 10;
    } else {
        root->add<CharacterController>();
        root->addChild("CameraObj").addChild("Camera").add<Camera>();
        root->add<PlayerScript>();
    }
    return make<Template>(std::move(root));
}
Asset<Template> plain(const std::string& name) {
    auto root = std::make_unique<Object>(name);
    root->add<NetworkView>().mostOfMember = 9;
    return make<Template>(std::move(root));
}

// The dead wait for the next round, which the master begins.
class OneLife : public GameTypeControllerBase {
    COMPONENT(OneLife, GameTypeControllerBase)
public:
    bool letsReturn() const override { return false; }
    bool masterBeginsLives() const override { return true; }
};
void OneLife::describe(Describe<OneLife>&) {}

class HitMarks : public BattleListener {
    COMPONENT(HitMarks, BattleListener)

public:
    int shown = 0;
    void wasHit(Vector3) override { ++shown; }
};
void HitMarks::describe(Describe<HitMarks>&) {}

// Ann plays, Bob is another member who sends whatever he likes.
class Hits : public WithRealtime, public SceneTest {
protected:
    Hits() {
        setLogEcho(LogEcho::nothing);
        readLayerNames("24 FPSWeapon\n25 MenuRoom\n27 UI");
        realtime.templates = avatars;
        bob.realtime.templates = plain;
        realtime.credentials = {{"id", "1"}};
        for (Realtime* client : {&realtime, &bob.realtime}) {
            client->connector = [this](const RelayAddress&) { return std::make_unique<LocalConnection>(relay); };
            client->connect("1");
            settle();
            client->joinOrCreateRoom("room", {});
            settle();
        }
        ann = realtime.create("Player", zero)->get<PlayerScript>();
        annsDevice = idOf(realtime.create("device", zero));
        bobs = idOf(bob.realtime.create("Player", zero));
        bobsDevice = idOf(bob.realtime.create("device", zero));
        settle();
    }
    ~Hits() override {
        for (Realtime* client : {&bob.realtime, &realtime}) client->leaveRoom(), client->disconnect();
        setLogEcho(LogEcho::problems);
    }
    static int idOf(const Ref<Object>& thing) { return thing->get<NetworkView>()->id; }
    void settle() {
        for (int i = 0; i < 4; ++i) realtime.dispatch(), bob.realtime.dispatch();
        frame();
    }
    template<class... Arguments>
    void send(int view, Name method, Arguments... arguments) {
        bob.realtime.view(view)->call(method, To::others, arguments...);
        settle();
    }
    static bool hasJumpedTo(Vector3 place, PlayerScript& copy) {
        copy.correctPlayerPos = place;
        ViewStream record(std::vector<Value>{});
        copy.get<Conduct>()->stream(record, CallInfo{{}, tess::realtime().milliseconds(), {}});
        return copy.get<Conduct>()->hasJumped();
    }
    void hit(int victim, int killer, int damage) {
        send(victim, "_ApplyDamage", int16_t(damage), killer, int16_t(WeaponType::Grenade), int16_t(0), int16_t(0),
             int16_t(10));
    }

    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, steadyTime};
    TestPlayer bob{"bob", 2};
    Ref<PlayerScript> ann;
    int annsDevice = 0, bobs = 0, bobsDevice = 0;
};

}

TEST_F(Hits, CountWhenTheirSenderRunsTheKiller) {
    const int anns = ann->onlineId, most = ballistics::strongestBlast;
    struct Case {
        const char* what;
        int killer, damage, lost;
    };
    for (const Case& c :
         {Case{"his avatar", bobs, 60, 60}, Case{"more than anything deals", bobs, 30000, most},
          Case{"a cure", bobs, -50, 0}, Case{"his device", -bobsDevice, 60, 60}, Case{"nobody", 0, 60, 0},
          Case{"nobody again", -1, 60, 0}, Case{"the victim", anns, 60, 0}, Case{"the victim's device", -annsDevice, 60, 0},
          Case{"his avatar as a device", -bobs, 60, 0}, Case{"his device as an avatar", bobsDevice, 60, 0},
          Case{"who doesn't exist", 2999, 60, 0}, Case{"the lowest number", std::numeric_limits<int>::min(), 60, 0}}) {
        ann->health = ann->maxHealth = 1000;
        hit(anns, c.killer, c.damage);
        EXPECT_EQ(1000 - ann->health, c.lost) << c.what;
    }
}

TEST_F(Hits, ADeathIsBelievedWhereItWasSeen) {
    ann->health = ann->maxHealth = 100'000;
    auto report = [&](int victim, int killer) {
        send(victim, "_Die", killer, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
    };
    report(ann->onlineId, bobs);
    EXPECT_FALSE(ann->dead);
    for (int i = 0; i < 4; ++i) hit(ann->onlineId, bobs, 30000);
    report(ann->onlineId, bobs);
    EXPECT_TRUE(ann->dead) << "nobody survives that much";

    bob.realtime.view(bobs)->call("_Die", To::master, ann->onlineId, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
    bob.realtime.view(bobs)->call("_spectatorActive", To::master, false);
    settle();
    EXPECT_FALSE(realtime.view(bobs)->get<PlayerScript>()->dead) << "he tells it to her alone";
    report(bobs, ann->onlineId);
    EXPECT_TRUE(realtime.view(bobs)->get<PlayerScript>()->dead);
    EXPECT_EQ(ann->frags, 0) << "she has not touched him";
}

// The news of an honest death is a moment late on a slow line. Its killer counts then, and not the one who has hit last.
TEST_F(Hits, NobodyVotesForADeathThatIsStillToBeTold) {
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    const auto play = [&](float seconds) {
        for (float played = 0; played < seconds; played += 0.02f) frame();
    };
    for (const bool tells : {false, true}) {
        for (int i = 0; i < 4; ++i)
            copy->view()->call("_ApplyDamage", To::all, int16_t(30000), ann->onlineId, int16_t(WeaponType::Grenade),
                               int16_t(0), int16_t(0), int16_t(10));
        play(0.5f);
        EXPECT_FALSE(copy->dead);
        if (tells) send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
        play(3);
        EXPECT_TRUE(copy->dead);
        EXPECT_EQ(std::exchange(ann->frags, 0), tells ? 0 : 1);
        copy->dead = false;
        copy->wounds->forget();
    }
}

TEST_F(Hits, TwoAccountsOfOnePersonVoteNobodyDead) {
    TestPlayer eve("eve", 3);
    eve.realtime.templates = plain;
    eve.realtime.connector = [this](const RelayAddress&) { return std::make_unique<LocalConnection>(relay); };
    const auto hear = [&] {
        for (int i = 0; i < 4; ++i) eve.realtime.dispatch(), settle();
    };
    eve.realtime.connect("1");
    hear();
    eve.realtime.joinOrCreateRoom("room", {});
    hear();
    ASSERT_EQ(realtime.players().size(), 3);
    const auto vote = [&] {
        for (TestPlayer* voter : {&bob, &eve})
            voter->realtime.view(ann->onlineId)
                ->call("_Die", To::others, bobs, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
        hear();
    };
    ann->health = ann->maxHealth = 100'000;
    vote();
    EXPECT_FALSE(ann->dead) << "nobody has hit her";
    for (int i = 0; i < 3; ++i) hit(ann->onlineId, bobs, 30000);
    vote();
    EXPECT_TRUE(ann->dead);
}

TEST_F(Hits, TheDeadHurtByWhatTheyHaveLeftAlone) {
    ann->health = ann->maxHealth = 1000;
    realtime.view(bobs)->get<PlayerScript>()->dead = true;
    hit(ann->onlineId, bobs, 60);
    EXPECT_EQ(ann->health, 1000);
    auto poison = make<DamageMessage>();
    poison->damage = 8;
    poison->id_killer = bobs;
    poison->weaponType = WeaponType::Grenade;
    ann->wounds->ApplyDamage(poison);
    EXPECT_EQ(ann->health, 992);
}

TEST_F(Hits, DontHurtMatesWhoeverSendsThem) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::teams;
    Tess::BCS->damegeDelay = -1;
    for (int side : {1, 0}) {
        ann->health = ann->maxHealth = 1000;
        ann->team = 1;
        realtime.view(bobs)->get<PlayerScript>()->team = side;
        hit(ann->onlineId, bobs, 60);
        EXPECT_EQ(ann->health, side == 1 ? 1000 : 940);
    }
}

// A knife and a gun that fire once a second. Bob's copy begins 50 m away.
TEST_F(Hits, ComeFromAWeaponInHandWithinReachAndInTime) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    enum { knife, gun };
    for (float reach : {2.f, 300.f}) {
        auto weapon = make<WeaponParamsObj>();
        weapon->Distance = reach;
        weapon->DeltaShot = 1;
        weapon->Damage = {10, 10};
        weapon->weaponGroup = reach < 10 ? WeaponGroup::melee : WeaponGroup::pistol;
        Tess::IS->weaponParams.push_back(weapon);
    }
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    for (const Ref<PlayerScript>& avatar : {ann, copy}) avatar->object().add<Conduct>();
    auto counted = [&](int weapon, int times) {
        ann->health = ann->maxHealth = 1000;
        for (int i = 0; i < times; ++i)
            send(ann->onlineId, "_ApplyDamage", int16_t(10), bobs, int16_t(weapon), int16_t(0), int16_t(0), int16_t(10));
        return (1000 - ann->health) / 10;
    };
    auto stand = [&](Vector3 place, int weapon) {
        copy->transform().setPosition(place);
        copy->correctPlayerPos = place;
        copy->currentWeapon = weapon;
        settle();
    };
    stand({50, 0, 0}, knife);
    EXPECT_EQ(counted(gun, 1), 0) << "not in his hand";
    EXPECT_EQ(counted(knife, 1), 0) << "out of reach";
    stand({50, 0, 0}, gun);
    EXPECT_EQ(counted(gun, 1), 1);
    EXPECT_EQ(counted(WeaponType::Grenade, 1), 0) << "he has no grenade";
    EXPECT_LT(counted(gun, 20), 2) << "too many at once";
}

// The others hear at once that the master has given him a seat.
TEST_F(Hits, ARiderFiresUntilAStalledLineTellsHimOfHisSeat) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    auto gun = make<WeaponParamsObj>();
    gun->Distance = 300;
    gun->Damage = {10, 10};
    Tess::IS->weaponParams.push_back(gun);
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    for (const Ref<PlayerScript>& avatar : {ann, copy}) avatar->object().add<Conduct>();
    copy->currentWeapon = 0;
    for (const bool stalls : {false, true}) {
        copy->isSeated = false;
        hasJumpedTo(zero, *copy);
        copy->isSeated = true;
        for (int i = 0; i < (stalls ? 20 : 12); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            if (!stalls || i > 8) hasJumpedTo(zero, *copy);
            frame();
        }
        ann->health = ann->maxHealth = 100;
        send(ann->onlineId, "_ApplyDamage", int16_t(10), bobs, int16_t(0), int16_t(0), int16_t(0), int16_t(10));
        EXPECT_EQ(ann->health, stalls ? 90 : 100);
    }
}

// A way has no two steps within a moment.
void waitForAnotherStep() { std::this_thread::sleep_for(std::chrono::milliseconds(250)); }

// The master begins a round for all, and a client that hears of it late still tells the old place of its avatar.
TEST_F(Hits, AreNotRefusedForOldNewsOfTheLastLife) {
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    auto jumpsTo = [&](Vector3 place) { return hasJumpedTo(place, *copy); };
    const Vector3 base(0), field(500, 0, 0);
    jumpsTo(base);
    EXPECT_TRUE(jumpsTo(field));
    frame(1);
    copy->beginLife(base);
    EXPECT_FALSE(jumpsTo(field)) << "old news";
    EXPECT_FALSE(jumpsTo(base));
}

// A pause in the line: the last record is older than the birth, and the birth stands in the way at its time.
TEST_F(Hits, AreNotRefusedForOldNewsAfterAPause) {
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    object("Ground").add<BoxCollider>().setSize({300, 0.1f, 10});
    const Vector3 base(0), field(100, 0, 0);
    hasJumpedTo(field, *copy);
    waitForAnotherStep();
    hasJumpedTo(field, *copy);
    std::this_thread::sleep_for(std::chrono::milliseconds(450));
    frame(1);
    copy->beginLife(base);
    for (int i = 0; i < 18; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        frame(0.1);
        EXPECT_FALSE(hasJumpedTo(field, *copy)) << i;
    }
}

// A player who has died while his line was lost: no call tells that his avatar begins a life in its base.
TEST_F(Hits, AReturningAvatarMayStandInItsBase) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::teams;
    Tess::BCS->gameTypeController = Tess::BCS->object().add<TeamShooterController>();
    const Vector3 base(200, 0, 0);
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    EXPECT_FALSE(hasJumpedTo({100, 0, 0}, *copy)) << "where he was";
    Object& birth = object("place");
    birth.setTag("RespawnRed");
    birth.transform().setPosition(base);
    EXPECT_FALSE(hasJumpedTo(base, *copy));
}

// The room's objects come back before they start, and the first records leave at once.
TEST_F(Hits, AReturningPlayerIsAsDeadAsTheOthersKnow) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->isReconnecting = true;
    Battle::Life& last = Tess::BCS->lastLives[realtime.player().nickname];
    last.isOver = true;
    last.record.deadTimes = 2;
    for (const int known : {1, 2}) {
        realtime.player().properties.set("@d_time", known);
        EXPECT_EQ(realtime.create("Player", zero)->get<PlayerScript>()->dead, known == 2) << known;
    }
}

TEST_F(Hits, AnAvatarRunsWhileOldNewsOfItsLastLifeComes) {
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    object("Ground").add<BoxCollider>().setSize({300, 0.1f, 10});
    const Vector3 base(0), field(100, 0, 0);
    auto tellsOfBase = [&] {
        for (int i = 0; i < 8; ++i) {
            EXPECT_FALSE(hasJumpedTo(base, *copy));
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    };
    tellsOfBase();
    frame(1);
    copy->beginLife(field);
    tellsOfBase();
    EXPECT_FALSE(hasJumpedTo(field - Vector3(17, 0, 0), *copy));
}

TEST_F(Hits, AnAvatarGetsFarOnlyByATeleporterOrInAVehicle) {
    PlayerScript& copy = *realtime.view(bobs)->get<PlayerScript>();
    copy.object().add<Conduct>();
    MapTrigger& gate = object("Gate").add<MapTrigger>();
    WireScript& wire = gate.object().add<WireScript>();
    gate.triggerType = TriggerType::teleport;
    gate.wires = {wire};
    wire.targetCube = {100, 0, 0};
    EXPECT_FALSE(hasJumpedTo(zero, copy));
    waitForAnotherStep();
    EXPECT_FALSE(hasJumpedTo(wire.targetCube, copy));
    waitForAnotherStep();
    copy.isSeated = true;
    copy.transform().setPosition(wire.targetCube + forward);
    EXPECT_FALSE(hasJumpedTo({300, 0, 0}, copy)) << "the seat carries it, whatever its client tells";
    waitForAnotherStep();
    copy.isSeated = false;
    EXPECT_TRUE(hasJumpedTo({300, 0, 0}, copy));
}

TEST_F(Hits, AStepThroughAWallIsAJump) {
    Object& wall = object("Wall");
    wall.setLayer(GameLayer::World);
    wall.transform().setPosition({1, 0, 0});
    wall.add<BoxCollider>().setSize({0.5f, 20, 40});
    PlayerScript& copy = *realtime.view(bobs)->get<PlayerScript>();
    copy.object().add<Conduct>();
    for (const bool hasWall : {false, true}) {
        wall.setActive(hasWall);
        hasJumpedTo(zero, copy);
        waitForAnotherStep();
        frame();
        EXPECT_EQ(hasJumpedTo({2, 0, 0}, copy), hasWall);
        waitForAnotherStep();
    }
}

TEST_F(Hits, ANewAvatarComesFromAPlaceWhereLivesBegin) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::teams;
    object("place").setTag("RespawnRed");
    PlayerScript& copy = *realtime.view(bobs)->get<PlayerScript>();
    copy.object().add<Conduct>();
    EXPECT_TRUE(hasJumpedTo({200, 0, 0}, copy));
}

TEST_F(Hits, DontGoThroughWalls) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    auto bullet = std::make_unique<Object>("Bullet");
    bullet->add<BulletScript>();
    auto gun = make<WeaponParamsObj>();
    gun->Distance = 300;
    gun->Damage = {10, 10};
    gun->bulletGo = make<Template>(std::move(bullet));
    Tess::IS->weaponParams = {gun};
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    for (const Ref<PlayerScript>& avatar : {ann, copy}) avatar->object().add<Conduct>();
    copy->correctPlayerPos = {20, 0, 0};
    copy->currentWeapon = 0;
    ViewStream record(std::vector<Value>{});
    copy->get<Conduct>()->stream(record, {});
    Object& wall = object("Wall");
    wall.setLayer(GameLayer::World);
    wall.transform().setPosition({10, 0, 0});
    wall.add<BoxCollider>().setSize({1, 20, 40});
    ann->health = ann->maxHealth = 1000;
    struct {
        bool hasWall;
        int left;
    } const hits[] = {{true, 990}, {true, 990}, {false, 980}};    // one may be the fault of a bad line
    for (const auto& [hasWall, left] : hits) {
        wall.setActive(hasWall);
        frame(0.2);
        send(ann->onlineId, "_ApplyDamage", int16_t(10), bobs, int16_t(0), int16_t(0), int16_t(0), int16_t(10));
        EXPECT_EQ(ann->health, left);
    }
}

TEST_F(Hits, DontComeFromTheMiddleOfTheAir) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    auto gun = make<WeaponParamsObj>();
    gun->Distance = 300;
    gun->Damage = {10, 10};
    Tess::IS->weaponParams = {gun};
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    for (const Ref<PlayerScript>& avatar : {ann, copy}) avatar->object().add<Conduct>();
    Object& ground = object("Ground");
    ground.setLayer(GameLayer::World);
    ground.add<BoxCollider>().setSize({40, 1, 40});
    copy->currentWeapon = 0;
    const auto hitsAfterRecords = [&](int count) {
        for (int i = 0; i < count; ++i) {
            ViewStream record(std::vector<Value>{});
            copy->get<Conduct>()->stream(record, {});
            frame(0.25);
        }
        ann->health = ann->maxHealth = 1000;
        send(ann->onlineId, "_ApplyDamage", int16_t(10), bobs, int16_t(0), int16_t(0), int16_t(0), int16_t(10));
        return ann->health < 1000;
    };
    copy->correctPlayerPos = {0, 12, 0};
    EXPECT_TRUE(hitsAfterRecords(2)) << "in a jump";
    EXPECT_FALSE(hitsAfterRecords(20)) << "nobody stays there";
    ActionAreaScript& lift = object("Lift").add<ActionAreaScript>();
    lift.areaType = ActionAreaScript::lift;
    lift.y1 = 1, lift.y2 = 11;
    EXPECT_TRUE(hitsAfterRecords(20)) << "a lift holds it";
    copy->correctPlayerPos = {0, 0.5f, 0};
    EXPECT_TRUE(hitsAfterRecords(2));
}

TEST_F(Hits, OnlyWhoHasAFreezerFreezes) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    auto ice = std::make_unique<Object>("Ice");
    ice->add<FreezeBullet>();
    Tess::IS->weaponParams = {make<WeaponParamsObj>(), make<WeaponParamsObj>()};
    Tess::IS->weaponParams[1]->bulletGo = make<Template>(std::move(ice));
    Tess::IS->weaponParams[1]->DeltaShot = 1;
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    auto isFrozen = [&](int weapon, float seconds) {
        copy->currentWeapon = weapon;
        ann->UnFreeze();
        send(ann->onlineId, "_Freeze", seconds);
        return ann->ShowFreeze();
    };
    EXPECT_FALSE(isFrozen(0, 1));
    EXPECT_FALSE(isFrozen(1, 9));
    EXPECT_TRUE(isFrozen(1, 1));
    EXPECT_TRUE(isFrozen(0, 1)) << "he has fired just before";
    int times = 0;
    for (int i = 0; i < 20; ++i) times += isFrozen(1, 1);
    EXPECT_LT(times, 5) << "too many at once";
}

TEST_F(Hits, AFlashNeedsAGrenadeThatHasBurstThere) {
    const Vector3 inView{0, 1, 5}, farAway{0, 1, 50};
    const auto throwTo = [&](Vector3 place) {
        bob.realtime.view(bobs)->transform().setPosition(place);
        realtime.view(bobs)->transform().setPosition(place);
        const int grenade = idOf(bob.realtime.create("flash", place));
        settle();
        return grenade;
    };
    const auto blinds = [&](Vector3 flash) {
        send(ann->onlineId, "_ApplyFlash", flash);
        return !ann->eyes->veils().empty();
    };
    const auto burst = [&](int grenade, Vector3 place) { send(grenade, "_Explode", place, int16_t(0), bobs, int16_t(0)); };
    EXPECT_FALSE(blinds(inView));
    burst(throwTo(farAway), inView);
    EXPECT_FALSE(blinds(inView)) << "it has never been there";
    const int grenade = throwTo(inView);
    EXPECT_FALSE(blinds(inView)) << "it hasn't burst";
    burst(grenade, inView);
    EXPECT_TRUE(blinds(inView));
}

TEST_F(Hits, AFlashHurtsNobody) {
    ann->object().add<Conduct>();
    for (const char* thrown : {"flash", "grenade"}) {
        const int id = idOf(bob.realtime.create(thrown, up));
        settle();
        send(id, "_Explode", up, int16_t(0), bobs, int16_t(0));
        ann->health = ann->maxHealth = 1000;
        hit(ann->onlineId, bobs, 60);
        EXPECT_EQ(1000 - ann->health, thrown == std::string("grenade") ? 60 : 0);
    }
}

TEST_F(Hits, NobodySeesAGrenadeThatComesFromNowhere) {
    realtime.view(bobs)->object().add<Conduct>();
    const int thrown = idOf(bob.realtime.create("grenade", zero)),
              made = idOf(bob.realtime.create("grenade", forward * 50.f));
    settle();
    EXPECT_TRUE(realtime.view(thrown)->object().isActive());
    EXPECT_FALSE(realtime.view(made)->object().isActive());
}

TEST_F(Hits, NobodySeesAWeaponThatNoAvatarHasDropped) {
    realtime.view(bobs)->object().add<Conduct>();
    auto isSeen = [&](Vector3 place) {
        const int weapon = idOf(bob.realtime.create("WeaponDrop", place));
        settle();
        frame();
        return realtime.view(weapon)->object().isActive();
    };
    EXPECT_TRUE(isSeen(zero));
    EXPECT_FALSE(isSeen(forward * 50.f));
    int seen = 0;
    for (int i = 0; i < 6; ++i) seen += isSeen(zero);
    EXPECT_LT(seen, 4) << "nobody drops weapons that fast";
}

TEST_F(Hits, APlayersBotThrowsItsOwnGrenadesBesideHim) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::hide;
    realtime.view(bobs)->object().add<Conduct>();
    const auto thrown = [&] {
        for (int i = 0; i < 5; ++i) bob.realtime.create("grenade", zero);
        settle();
        return flights().of(bob.realtime.player().number(), steadyTime()).size();
    };
    const size_t byBob = thrown();
    EXPECT_LT(byBob, 5u) << "too many at once";
    const std::vector<Value> ofBot{1, Table{{"@name", "Bot"}}};
    const int bot = idOf(bob.realtime.create("Player", zero, noRotation, ofBot));
    settle();
    realtime.view(bot)->object().add<Conduct>();
    EXPECT_GT(thrown(), byBob);
}

TEST_F(Hits, NobodyBringsMoreThanOneLifeAllows) {
    auto grenade = std::make_unique<Object>("GrenadeItem"), mine = std::make_unique<Object>("MineItem");
    grenade->add<MagicGrenade>().resourceName = "grenade";
    mine->add<MagicItem>().resourceName = "mine";
    object("Pack").add<AssetsScript3>().gameItemsGO = {make<Template>(std::move(grenade)), make<Template>(std::move(mine))};
    Tess::IS = object("Inventory").add<InventoryScript>();
    Tess::IS->itemDesc = {make<ItemDescObj>(), make<ItemDescObj>()};
    Tess::IS->itemDesc[0]->availInDM = true;
    Tess::IS->numberRecords();
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    const auto brought = [&](const char* thing) {
        int count = 0;
        while (count < 20 && copy->takeThing(thing, false)) ++count;
        return count;
    };
    struct {
        GameType type;
        int grenades, mines;
    } const cases[] = {{GameType::teams, 5, 5}, {GameType::shooter, 5, 0}};
    for (const auto& [type, grenades, mines] : cases) {
        Tess::BCS->gameType = type;
        copy->beginLife(zero);
        EXPECT_EQ(brought("grenade"), grenades);
        EXPECT_EQ(brought("mine"), mines);
        EXPECT_EQ(brought("bomb"), 0) << "nobody has that";
    }
    const int newcomer = idOf(bob.realtime.create("Player", zero));
    for (int i = 0; i < 2; ++i) bob.realtime.dispatch(), realtime.dispatch();
    EXPECT_TRUE(realtime.view(newcomer)->get<PlayerScript>()->takeThing("grenade", false)) << "in its first frame";
}

TEST_F(Hits, ADeviceSparesTheMatesOfWhoeverPutsItDown) {
    realtime.view(bobs)->get<PlayerScript>()->team = 1;
    const int mine = idOf(bob.realtime.create("mine", zero));
    settle();
    const Ref<PlacedDevice> device = realtime.view(mine)->get<PlacedDevice>();
    EXPECT_EQ(device->team, 1) << "without a word about it";
    send(mine, "_SendSetOwner", bobs, 0);
    EXPECT_EQ(device->team, 1) << "whatever his client tells";
}

TEST_F(Hits, AFlashNeedsNoLivingThrower) {
    ann->dead = true;
    realtime.create("flash", {0, 1, 5})->get<NetFlashScript>()->Detonate();
    settle();
    EXPECT_FALSE(ann->eyes->veils().empty());
}

TEST_F(Hits, ShowTheNewbornWhereTheyComeFrom) {
    Tess::BCS = object("Battle").add<Battle>();
    const HitMarks& marks = object("Marks").add<HitMarks>();
    constexpr int16_t from = 3 | 4 << 8;    // x and z
    send(ann->onlineId, "_ApplyDamage", int16_t(60), bobs, int16_t(WeaponType::Grenade), from, int16_t(0), int16_t(10));
    EXPECT_EQ(ann->health, ann->maxHealth);
    EXPECT_EQ(marks.shown, 1);
}

TEST_F(Hits, AMineGoesOffUnderAFoeAndNotByACall) {
    const Ref<Object> mine = realtime.create("mine", {50, 0, 0});
    const int id = idOf(mine);
    settle();
    send(id, "_StartExplosion");
    EXPECT_TRUE(mine);
    realtime.view(bobs)->transform().setPosition({51, 0, 0});
    send(id, "_StartExplosion");
    EXPECT_FALSE(mine);
}

TEST_F(Hits, NobodyHasTheBombThatAnotherCarries) {
    const PlayerScript& copy = *realtime.view(bobs)->get<PlayerScript>();
    EXPECT_FALSE(BombController::mayHaveBomb(copy));
    bob.realtime.player().set({{"@bomb", true}});
    settle();
    EXPECT_TRUE(BombController::mayHaveBomb(copy));
    realtime.room()->set({{"bearer", ann->onlineId}});
    EXPECT_TRUE(BombController::mayHaveBomb(copy)) << "ann has it no more";
    realtime.player().set({{"@bomb", true}});
    EXPECT_FALSE(BombController::mayHaveBomb(copy));
    ann->dead = true;
    EXPECT_TRUE(BombController::mayHaveBomb(copy)) << "he can have found it";
    const Ref<BombScript> lying = realtime.create("bomb", zero)->get<BombScript>();
    lying->activated = false;
    EXPECT_FALSE(BombController::mayHaveBomb(copy)) << "it still lies there";
    EXPECT_TRUE(BombController::mayHaveBomb(copy, lying.get())) << "he has just let it fall";
}

TEST_F(Hits, OnlyAttackersTakeTheFallenBomb) {
    const Ref<Object> fallen = realtime.create("bomb", zero, noRotation, std::vector<Value>{false});
    const int id = idOf(fallen);
    PlayerScript& copy = *realtime.view(bobs)->get<PlayerScript>();
    settle();
    copy.team = 1;
    send(id, "_DestroyToOwner");
    ASSERT_TRUE(fallen);
    copy.team = 0;
    send(id, "_DestroyToOwner");
    EXPECT_FALSE(fallen);
    EXPECT_EQ(realtime.room()->properties["bearer"].as<int>(0), bobs) << "all members know who has it now";
}

TEST_F(Hits, TheDeadTakeNoWeaponsAndALivingBotBesideThemDoes) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::hide;
    const Ref<Object> weapon = realtime.create("WeaponDrop", zero);
    settle();
    realtime.view(bobs)->get<PlayerScript>()->dead = true;
    send(idOf(weapon), "_DestroyToOwner");
    ASSERT_TRUE(weapon);
    const std::vector<Value> ofBot{1, Table{{"@name", "Bot"}}};
    bob.realtime.create("Player", zero, noRotation, ofBot);
    settle();
    send(idOf(weapon), "_DestroyToOwner");
    EXPECT_FALSE(weapon);
}

// Each client hurts its own avatar when a bomb explodes, so a bomb of another member needs a site and its time.
TEST_F(Hits, DontComeFromABombThatNobodyHasPlanted) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->ps = ann;
    ann->health = ann->maxHealth = 1000;
    const int bomb = idOf(bob.realtime.create("bomb", zero));
    settle();
    send(bomb, "_DoExplosion");
    EXPECT_EQ(ann->health, 1000);
}

// A stalled line brings both at once.
TEST_F(Hits, APlantedBombStaysThoughItsPlanterFallsAtOnce) {
    Object& place = object("Battle");
    Tess::BCS = place.add<Battle>();
    object("Site").setTag("BombPlant");
    BombController& mode = place.add<BombController>();
    mode.Initialize();
    Tess::BCS->gameTypeController = mode;
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->object().add<Conduct>();
    copy->team = 0;
    bob.realtime.player().set({{"@bomb", true}});
    settle();
    const int bomb = idOf(bob.realtime.create("bomb", zero));
    send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
    EXPECT_TRUE(copy->dead);
    EXPECT_TRUE(realtime.view(bomb)->get<BombScript>()->armed);
}

TEST_F(Hits, DevicesAndGrenadesGoWithTheirDeadOwnerAndNotByACall) {
    realtime.player().avatar = ann;
    const Ref<Object> mine = realtime.create("mine", zero), grenade = realtime.create("grenade", zero);
    settle();
    const int mines = idOf(mine), grenades = idOf(grenade);
    auto ask = [&](bool whileDead) {
        for (const auto& [thing, call] : {std::pair(mines, "_destroyMine"), std::pair(grenades, "_destroyGO")}) {
            ann->dead = whileDead;    // she returns in the next frame
            send(thing, call);
        }
        settle();
    };
    ask(false);
    EXPECT_TRUE(mine && grenade);
    ask(true);
    EXPECT_FALSE(mine);
    EXPECT_FALSE(grenade);
}

TEST_F(Hits, ComeFromAMineThatItsOwnerHasPutDown) {
    ann->object().add<Conduct>();
    for (float away : {50.f, 1.f}) {
        realtime.view(bobs)->transform().setPosition({away, 0, 0});
        bob.realtime.create("mine", zero);
        settle();
        ann->health = ann->maxHealth = 1000;
        send(ann->onlineId, "_ApplyDamage", int16_t(60), bobs, int16_t(WeaponType::LandMine), int16_t(0), int16_t(0),
             int16_t(10));
        EXPECT_EQ(1000 - ann->health, away < 10 ? 60 : 0);
    }
}

TEST_F(Hits, AMemberTellsOfHisAvatarOnlyWhatCanBe) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::teams;
    Tess::BCS->damegeDelay = 3;
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->ReadSynhronizePlayer({{"@team", 7}});
    EXPECT_EQ(copy->team, -1) << "he would be everybody's foe";
    send(bobs, "_SendSetTeam", 0, false, false, false);
    auto wait = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) frame(0.1);
    };
    wait(20);

    send(bobs, "_SendSetTeam", 1, false, false, true);
    EXPECT_EQ(copy->team, 0) << "he would change sides in the middle of a round";
    EXPECT_FALSE(copy->super);

    int protectedFor = 0;
    for (int second = 0; second < 18; ++second) {
        send(bobs, "_SendChangeBossFlags", true, false);
        send(bobs, "_Respawn", Vector3(1, 0, 1));
        protectedFor += copy->wounds->isProtected();
        wait(1);
    }
    EXPECT_LE(protectedFor, 8) << "one life of the round, and one card";

    copy->ReadSynhronizePlayer({{"@frags", 500}, {"@name", "ann"}});
    EXPECT_EQ(copy->frags, 0);
    copy->ReadSynhronizePlayer({{"@name", "bob"}});
    EXPECT_EQ(copy->playerName, "ann") << "nobody takes another name in a battle";
}

TEST_F(Hits, OnlyADeathLeadsToTheOtherSideButNeverOutOfAClan) {
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    for (const auto& [type, side] : {std::pair(GameType::teams, 1), {GameType::clanwar, 0}}) {
        Tess::BCS->gameType = type;
        copy->dead = false;
        copy->SetTeam(0, false);
        for (int i = 0; i < 200; ++i) frame(0.1);
        copy->ReadSynhronizePlayer({{"@team", 1}});
        EXPECT_EQ(copy->team, 0);
        send(bobs, "_Die", 0, 0, false, int16_t(-1), int16_t(100));
        copy->ReadSynhronizePlayer({{"@team", 1}});
        EXPECT_EQ(copy->team, side);
    }
}

TEST_F(Hits, PeopleTurnIntoZombiesByTheirDeath) {
    Tess::BCS = object("Battle").add<Battle>();
    Tess::BCS->gameType = GameType::hide;
    Tess::BCS->gameStartTime = -20;    // the round began that long ago
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->SetTeam(1, false);
    for (int i = 0; i < 200; ++i) frame(0.1);
    send(bobs, "_SendSetTeam", 0, false, false, false);
    EXPECT_EQ(copy->team, 1);
    send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Grenade), int16_t(100));
    send(bobs, "_Respawn", Vector3(1, 0, 1));
    EXPECT_TRUE(copy->dead) << "he can't return as a human";
    send(bobs, "_SendSetTeam", 0, false, false, false);
    EXPECT_EQ(copy->team, 0);
    send(bobs, "_Respawn", Vector3(1, 0, 1));
    EXPECT_FALSE(copy->dead);
}

TEST_F(Hits, ANewAvatarKeepsTheRecordAndCostsALife) {
    Tess::BCS = object("Battle").add<Battle>();
    Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    copy->team = 0;
    copy->frags = 2;
    copy->deadTimes = 7;
    settle();
    for (bool isRemoved : {true, false}) {
        if (isRemoved) bob.realtime.destroy(bob.realtime.view(bobs)->object());
        const int next = idOf(bob.realtime.create("Player", zero));
        settle();
        copy = realtime.view(next)->get<PlayerScript>();
        EXPECT_FALSE(realtime.view(bobs)) << "he has one avatar";
        EXPECT_TRUE(copy->dead);
        EXPECT_EQ(copy->team, 0);
        EXPECT_EQ(copy->frags, 2);
        EXPECT_EQ(copy->deadTimes, 8);
        bobs = next;
        settle();
    }
}

TEST_F(Hits, AKillIsAPointWhateverTheVictimTells) {
    Object& place = object("Battle");
    Tess::BCS = place.add<Battle>();
    Tess::BCS->gameTypeController = place.add<TeamShooterController>();
    Tess::BCS->damegeDelay = -1;
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    ann->team = 1;
    copy->team = 0;
    auto shot = make<DamageMessage>();
    shot->damage = 60;
    shot->id_killer = ann->onlineId;
    copy->wounds->ApplyDamage(shot);
    send(bobs, "_Die", ann->onlineId, 0, false, int16_t(WeaponType::Grenade), int16_t(60));
    EXPECT_EQ(ann->frags, 1);
    EXPECT_EQ(Tess::BCS->teamScore, (List<int>{0, 1, 0, 0}));
}

TEST_F(Hits, NobodyDiesAgainAndAgainForTheSakeOfPoints) {
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    settle();
    for (int i = 0; i < 20; ++i) {
        send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Gravity), int16_t(100));
        send(bobs, "_Respawn", Vector3(1, 0, 1));
    }
    EXPECT_LE(copy->deadTimes, 5) << "one life of the round, and some that a stall may have brought together";

    const std::vector<Value> ofBot{1, Table{{"@name", "Bot"}}};
    const int bot = idOf(bob.realtime.create("Player", zero, noRotation, ofBot));
    settle();
    EXPECT_FALSE(realtime.view(bot)) << "this battle has no bots";
}

// The best card halves the pause after a death.
TEST_F(Hits, WhoeverComesBackSoonerByACardLivesForEverybody) {
    constexpr int pause = 25, fight = 70;    // tenths of a second
    Tess::BCS = object("Battle").add<Battle>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    settle();
    for (int i = 0; i < 12; ++i) {
        send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Gravity), int16_t(100));
        for (int tenth = 0; tenth < pause; ++tenth) frame(0.1);
        send(bobs, "_Respawn", Vector3(1, 0, 1));
        EXPECT_FALSE(copy->dead) << "after death " << i + 1;
        for (int tenth = 0; tenth < fight; ++tenth) frame(0.1);
    }
}

TEST_F(Hits, ADeathOfTheLastRoundDoesntEndTheNextOne) {
    Object& place = object("Battle");
    Tess::BCS = place.add<Battle>();
    Tess::BCS->gameTypeController = place.add<OneLife>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    settle();
    for (bool isLate : {true, false}) {
        if (isLate) copy->SurvivalRespawn(zero);    // by Ann, the master
        EXPECT_FALSE(copy->dead);
        send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Gravity), int16_t(100));
        EXPECT_TRUE(copy->dead);
        send(bobs, "_Respawn", Vector3(1, 0, 1));
        EXPECT_EQ(copy->dead, !isLate);
    }
}

TEST_F(Hits, AnOwnerWhoHearsLateOfHisNextLifeHasntDiedInIt) {
    Object& place = object("Battle");
    Tess::BCS = place.add<Battle>();
    Tess::BCS->gameTypeController = place.add<OneLife>();
    const Ref<PlayerScript> copy = realtime.view(bobs)->get<PlayerScript>();
    settle();
    auto tellDead = [&](bool isDead) {
        for (int i = 0; i < 50; ++i) frame(0.1);
        ViewStream written;
        AvatarRecord{.dead = isDead}.write(written);
        ViewStream record(written.values());
        copy->stream(record, {});
        return copy->dead;
    };
    send(bobs, "_Die", 0, 0, false, int16_t(WeaponType::Gravity), int16_t(100));
    copy->SurvivalRespawn(zero);
    EXPECT_FALSE(tellDead(true)) << "his line has stalled for five seconds";
    EXPECT_FALSE(tellDead(false));
    EXPECT_TRUE(tellDead(true));
}

TEST_F(Hits, ComeFromWeaponsThatThereAre) {
    Tess::IS = object("Inventory").add<InventoryScript>();
    realtime.view(bobs)->object().add<Conduct>();    // a new avatar may hold anything
    ann->object().add<Conduct>();
    const int before = ann->health;
    send(ann->onlineId, "_ApplyDamage", int16_t(10), bobs, int16_t(30000), int16_t(0), int16_t(0), int16_t(10));
    EXPECT_EQ(ann->health, before);
}
