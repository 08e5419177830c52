/*
 * Fires a gun and checks how long its flash shows, when and where its projectiles start, and how
 * the player's aim picks both ends of a shot. The fixture builds the gun and a projectile template
 * whose component does no more than record its position in a static list, which the assertions
 * read. Delays are counted in calls of frame(), 0.02 s each.
 */
#include "game/weapons/WeaponScript.h"

#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/layers.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/player/PlayerScript.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

class SentProjectile : public Component {
    COMPONENT(SentProjectile, Component)

public:
    // Static, because the tests need one list for all projectiles made from the template. It
    // outlives a test, so the fixture's constructor has to empty it.
    static inline std::vector<Vector3> from;
    void SetDamageParam(const Asset<DamageMessage>&) { from.push_back(transform().position()); }
};
void SentProjectile::describe(Describe<SentProjectile>& projectile) {
    // Registered under its name, so that the gun can reach it without knowing this type.
    projectile.method("SetDamageParam", &SentProjectile::SetDamageParam);
}

// A gun whose muzzle is a metre ahead of its zero.
class Weapon : public PhysicsTest {
protected:
    Weapon() {
        readLayerNames("24 FPSWeapon\n25 MenuRoom\n27 UI");
        auto root = std::make_unique<Object>("projectile");
        root->add<SentProjectile>();
        projectile = make<Template>(std::move(root));
        SentProjectile::from.clear();
        Object& made = object("Gun", {0, 1, 0});
        Object& body = made.addChild("body");
        Object& muzzle = body.addChild("ShootPoint");
        muzzle.transform().setLocalPosition({0, 0, 1});
        flash = muzzle.addChild("MuzzleFlash");
        gun = made.add<WeaponScript>();
        gun->thirdPersonGO = body;
        gun->SetView(true);
    }
    ~Weapon() override { CachedObject::ClearCache(); }
    void shoot(Vector3 target) { gun->WeaponShot(projectile, gun->shotAt(target), make<DamageMessage>()); }

    Asset<Template> projectile;
    Ref<WeaponScript> gun;
    Ref<Object> flash;
};

}

TEST_F(Weapon, ItsFlashIsSeenForAMomentAndAtLeastForAFrame) {
    frame();
    EXPECT_FALSE(flash->isActive());
    shoot({0, 1, 50});
    for (int i = 0; i < 9; ++i) frame();
    EXPECT_TRUE(flash->isActive()) << "0.18 s";
    // Nine frames were 0.18 s; three more make 0.24 s, and the flash has to go out between the
    // two.
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_FALSE(flash->isActive());
}

TEST_F(Weapon, ALateProjectileLeavesTheMuzzleLater) {
    shoot({0, 1, 50});
    ASSERT_EQ(SentProjectile::from.size(), 1u) << "in the same frame";
    EXPECT_EQ(SentProjectile::from[0], Vector3(0, 1, 1));
    // 0.1 s is five frames: after one the second projectile still waits, after nine it has left.
    gun->delayBullet = 0.1f;
    shoot({0, 1, 50});
    frame();
    EXPECT_EQ(SentProjectile::from.size(), 1u);
    for (int i = 0; i < 8; ++i) frame();
    EXPECT_EQ(SentProjectile::from.size(), 2u);
}

TEST_F(Weapon, AShotGoesWhereItsPlayerLooksAndNeverThroughTheWallThatHisBarrelIsIn) {
    Realtime realtime;
    Object& body = object("Player", {0, 0.02f, 0});
    body.add<NetworkView>();
    body.add<CharacterController>();
    Ref<Object> camera = body.addChild("CameraObj").addChild("Camera");
    camera->add<Camera>();
    camera->transform().setPosition({0, 1.6f, 0});
    Ref<PlayerScript> avatar = body.add<PlayerScript>();
    frame();
    avatar->weaponGOScript = gun;
    const Ray look = avatar->getCamRay(false);
    const Vector3 muzzle(0, 1, 1);
    const auto expectShot = [&](Vector3 from, float distance) {
        const Shot shot = avatar->aimedShot(look, 50);
        EXPECT_EQ(shot.from, from);
        EXPECT_NEAR(glm::distance(shot.target, look.at(distance)), 0, 0.01f);
    };
    expectShot(muzzle, 50);
    // One metre thick and centred at 20.5, so its front is 20 along the look and ends the shot
    // before its range of 50.
    solid("House", look.at(20.5f), GameLayer::World).setSize({4, 4, 1});
    expectShot(muzzle, 20);
    // Reaches from 0.7 to 1.7 along the look, which puts the muzzle inside it. The shot then has
    // to start at the eye, with its target back at the full 50. The house is still standing
    // behind.
    solid("Wall", look.at(1.2f), GameLayer::World).setSize({4, 4, 1});
    expectShot(look.origin, 50);
}
