#include "game/player/PlayerScript.h"

#include "engine/graphics/Camera.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/layers.h"
#include "game/catalogue/ItemDescObj.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/CardsReader.h"
#include "game/player/TessInput.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/DamageMessage.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/MagicItem.h"
#include "game/weapons/Mind.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

// An avatar alone on flat ground, played with keys.
class Avatar : public PhysicsTest {
protected:
    Avatar() {
        readLayerNames("24 FPSWeapon\n25 MenuRoom\n27 UI");
        input::feed::reset();
        solid("Ground", {0, -0.5f, 0}).setSize({500, 1, 500});
        avatar = makeAvatar({});
    }
    Ref<PlayerScript> makeAvatar(const Value& data) {
        Object& made = object("Player", {0, 0.02f, 0});
        made.add<NetworkView>().data = data;
        made.add<CharacterController>();
        made.addChild("CameraObj").addChild("Camera").add<Camera>();
        return made.add<PlayerScript>();
    }
    void play(float seconds, float frameSeconds) {
        for (float now = 0; now < seconds; now += frameSeconds) {
            input::feed::beginFrame();
            frame(frameSeconds);
        }
    }
    float height() const { return avatar->transform().position().y; }

    Realtime realtime;
    Ref<PlayerScript> avatar;
};

}

TEST_F(Avatar, JumpsAsHighAtAnyFrameRate) {
    for (float rate : {24.f, 60.f, 240.f}) {
        play(1, 1 / rate);
        input::feed::key(Key::Space, true);
        float top = 0;
        for (float now = 0; now < 0.6f; now += 1 / rate) {
            play(0.5f / rate, 1 / rate);
            top = std::max(top, height());
        }
        input::feed::key(Key::Space, false);
        EXPECT_NEAR(top, 6.4f * 6.4f / 30, 0.05f) << rate;
        play(1, 1 / rate);
        EXPECT_TRUE(avatar->grounded);
    }
}

TEST_F(Avatar, FallsOutOfTheWorldOnlyOnce) {
    play(4, 0.05f);    // nobody is hurt right after a spawn
    avatar->Teleport({0, -150, 0});
    play(1, 0.05f);
    EXPECT_TRUE(avatar->dead);
    EXPECT_EQ(avatar->deadTimes, 1);
    play(6, 0.05f);
    EXPECT_FALSE(avatar->dead);
    EXPECT_EQ(avatar->health, avatar->maxHealth);
}

TEST_F(Avatar, StaysFrozenForAsLongAsTheLastFreeze) {
    play(0.2f, 0.05f);
    auto freeze = make<FreezeStruct>();
    freeze->freezeTime = 1;
    avatar->Freeze(freeze);
    play(0.7f, 0.05f);
    avatar->Freeze(freeze);
    play(0.7f, 0.05f);
    EXPECT_TRUE(avatar->ShowFreeze());
    play(0.6f, 0.05f);
    EXPECT_FALSE(avatar->ShowFreeze());
}

TEST_F(Avatar, IsSavedByACardOnceUntilTheCardHasRested) {
    CardsParamObj::Effects heal;
    heal.ActiveType = CardsParamObj::typeActive::AutoActivation;
    heal.Buff = CardsParamObj::TypeBuffs::AutoHealing;
    heal.startVallue = heal.finishVallue = 0.5f;
    Slot slot;
    slot.autoEffects = {&heal};
    slot.cooldown = 20;
    auto hit = make<DamageMessage>();
    hit->id_killer = -1;
    hit->weaponType = WeaponType::Melee;
    hit->damage = 500;

    play(4, 0.05f);    // nobody is hurt right after a spawn
    avatar->slots = {slot};
    avatar->wounds->ApplyDamage(hit);
    EXPECT_FALSE(avatar->dead);
    EXPECT_EQ(avatar->health, avatar->maxHealth / 2);
    play(4, 0.05f);    // nor after the card
    avatar->wounds->ApplyDamage(hit);
    EXPECT_TRUE(avatar->dead);
}

TEST_F(Avatar, LosesNothingWhenASkillOutlivesIt) {
    CardsParamObj::Effects springs;
    springs.Buff = CardsParamObj::TypeBuffs::AddJump;
    springs.startVallue = springs.finishVallue = 2;
    Slot slot;
    slot.timer = 3;
    play(0.2f, 0.05f);
    const float usual = avatar->characterConf[springs.Buff];
    for (int i = 0; i < 2; ++i) avatar->startRoutine(CardsReader::ActiveSkill(&springs, slot, avatar));
    EXPECT_EQ(avatar->characterConf[springs.Buff], usual + 2) << "once at a time";
    avatar->SetConfig(-1, true);
    EXPECT_TRUE(avatar->effects.empty()) << "it can be started again at once";
    play(4, 0.05f);
    EXPECT_EQ(avatar->characterConf[springs.Buff], usual);
}

namespace {

class ReadyCards : public BattleListener {
    COMPONENT(ReadyCards, BattleListener)

public:
    std::vector<int> slots;
    void cardReady(int slot) override { slots.push_back(slot); }
};
void ReadyCards::describe(Describe<ReadyCards>&) {}

}

TEST_F(Avatar, ADeviceWithoutRoomLeavesOnlyItsOwnCardReady) {
    auto root = std::make_unique<Object>("Mine");
    root->add<MagicItem>().check = true;
    object("Pack", {}).add<AssetsScript3>().gameItemsGO = {make<Template>(std::move(root))};
    Tess::IS = object("Goods", {}).add<InventoryScript>();
    CardsParamObj::Effects lays;
    lays.Buff = CardsParamObj::TypeBuffs::UseItem;
    auto mine = make<ItemDescObj>();
    mine->id = 0;
    lays.item = mine;
    solid("Wall", {0, 1, 1}).setSize({3, 3, 0.5f});
    play(0.2f, 0.05f);

    const ReadyCards& heard = object("Buttons", {}).add<ReadyCards>();
    EXPECT_FALSE(avatar->DoUseMagic(0, 0)) << "from a quick slot";
    EXPECT_TRUE(heard.slots.empty()) << "a refused item would renew a card";
    Slot second;
    second.number = 1;
    avatar->startRoutine(CardsReader::ActiveSkill(&lays, second, avatar));
    EXPECT_EQ(heard.slots, std::vector{1});
    Tess::IS = nullptr;
}

// Shift sprints, and B fires as the mouse does.
TEST_F(Avatar, DoesntFireInASprint) {
    Tess::BCS = object("Battle", {}).add<Battle>();
    play(0.2f, 0.05f);
    struct {
        bool sprints, pressesB, fires;
    } const cases[] = {{false, false, false}, {false, true, true}, {true, true, false}};
    for (const auto& each : cases) {
        TessInput::Press("Fire3", each.sprints);
        input::feed::key(Key::B, each.pressesB);
        play(0.05f, 0.05f);
        EXPECT_EQ(avatar->controls.sprint, each.sprints);
        EXPECT_EQ(avatar->controls.fire, each.fires);
    }
    input::feed::key(Key::B, false);
    TessInput::Press("Fire3", false);
}

namespace {

class Strider : public Mind {
    COMPONENT(Strider, Mind)

public:
    void think(Controls& controls) override {
        controls.stick = {0, 1};
        controls.forward = true;
        controls.turn.x = 90;
    }
};
void Strider::describe(Describe<Strider>&) {}

}

TEST_F(Avatar, DoesWhatItsMindWants) {
    play(0.5f, 0.05f);
    avatar->mind = avatar->object().add<Strider>();
    play(0.05f, 0.05f);
    EXPECT_EQ(avatar->rotationX, 90);
    avatar->mind = nullptr;
    play(0.5f, 0.05f);
    EXPECT_GT(avatar->transform().position().x, 0.2f) << "where it has turned to";
    EXPECT_EQ(avatar->moveDir.z, 0) << "nobody plays it any more";
}

TEST_F(Avatar, OfABotIsNobodysOwn) {
    Ref<PlayerScript> bot = makeAvatar(std::vector<Value>{1, Table{}});
    play(0.2f, 0.05f);
    EXPECT_TRUE(avatar->isOwn() && avatar->runsHere() && !avatar->bot);
    EXPECT_TRUE(!bot->isOwn() && bot->runsHere() && bot->bot);
    EXPECT_EQ(bot->kind, 1);
}
