#include "game/weapons/WeaponScript.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Keys.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Random.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/drawing.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/BulletScript.h"
#include "game/weapons/WeaponConfig.h"

namespace tess {

namespace {

constexpr float forearm = 0.5f;           // metres
constexpr float seenShells = 6;           // metres; farther shells are too small to see
constexpr float loopAfterShot = 0.25f;    // seconds
constexpr float lampTime = 0.05f;
constexpr float raiseTime = 0.16f, raisedNearer = 0.14f;    // seconds to the eyes; metres nearer while aiming

}

void WeaponConfig::describe(Describe<WeaponConfig>& config) { config.field("muzzleTime", &WeaponConfig::muzzleTime); }

void WeaponBase::describe(Describe<WeaponBase>&) {}

void WeaponScript::describe(Describe<WeaponScript>& weapon) {
    weapon.field("thirdPersonGO", &WeaponScript::thirdPersonGO)
        .field("firstPersonGOPrefab", &WeaponScript::firstPersonGOPrefab)
        .field("shopGoPrefab", &WeaponScript::shopGoPrefab)
        .field("shellGO", &WeaponScript::shellGO)
        .field("weaponConfig", &WeaponScript::weaponConfig)
        .field("shot", &WeaponScript::shot)
        .field("reload", &WeaponScript::reload)
        .field("empty", &WeaponScript::empty)
        .field("delaySound", &WeaponScript::delaySound)
        .field("delayBullet", &WeaponScript::delayBullet)
        .field("isLoopSound", &WeaponScript::isLoopSound)
        .field("pickupAnim", &WeaponScript::pickupAnim)
        .field("holsterAnim", &WeaponScript::holsterAnim)
        .field("reloadAnim", &WeaponScript::reloadAnim)
        .field("fireAnim", &WeaponScript::fireAnim)
        .field("aimFireAnim", &WeaponScript::aimFireAnim)
        .field("demoAnim", &WeaponScript::demoAnim)
        .field("weaponId", &WeaponScript::weaponId)
        .method("SetAudioLoopFalse", &WeaponScript::SetAudioLoopFalse);
}

void WeaponScript::created() { _audio = object().getBelow<AudioSource>(true); }

// thirdPersonGO may have been moved to the avatar's hand, so it is destroyed apart.
void WeaponScript::putAway() {
    for (const Ref<Object>& part : {thirdPersonGO, owner()}) {
        if (!part) continue;
        part->setActive(false);
        destroy(part);
    }
}

const WeaponParamsObj* WeaponScript::params() const { return InventoryScript::findWeapon(weaponId); }

bool WeaponScript::isHeldHere() const { return holder && holder->isOwn(); }

// Monsters have no trigger, so they can always shoot.
bool WeaponScript::canShoot() const {
    Ref<ArmedPawn> avatar = holder.as<ArmedPawn>();
    if (!avatar || avatar->controls.fireNow) return true;
    const WeaponParamsObj* weapon = params();
    return !weapon || weapon->weaponFlags != WeaponFlags::NonAuto;
}

// Looks

void WeaponScript::SetView(bool isThirdPerson) {
    if (!isThirdPerson && !firstPersonGO && firstPersonGOPrefab) {
        firstPersonGO = copy(firstPersonGOPrefab, object());
        firstPersonGO->setLayerOfAll(layerByName("FPSWeapon"));
        _anim = firstPersonGO->getBelow<ClipPlayer>(true);
        const Ref<BodyRenderer> body = firstPersonGO->getBelow<BodyRenderer>(true);
        if (body && body->model() && body->model()->sight != zero)
            sight_ = transform().pointToLocal(body->transform().pointToWorld(body->model()->sight));
    }
    if (firstPersonGO) firstPersonGO->setActive(!isThirdPerson);
    if (thirdPersonGO) thirdPersonGO->setActive(isThirdPerson);
    if (_audio) _audio->spatial = isThirdPerson;
    Ref<Object> model = isThirdPerson ? thirdPersonGO : firstPersonGO;
    shotPointTr = model ? model->findBelow("ShootPoint") : nullptr;
    smoke_ = shotPointTr ? shotPointTr->getAllBelow<ParticleSystem>(true) : std::vector<Ref<ParticleSystem>>();
    muzzleFlashGo = shotPointTr ? shotPointTr->findBelow("MuzzleFlash") : nullptr;
    lightObj = shotPointTr ? shotPointTr->getBelow<Light>(true) : nullptr;
    if (muzzleFlashGo) muzzleFlashGo->setActive(false);
    if (!lightObj) return;
    lightObj->setEnabled(false);
    lightObj->perPixel = isHeldHere();
}

void WeaponScript::HideWeapon(bool hide) {
    if (firstPersonGO) showAll(*firstPersonGO, !hide);
    if (thirdPersonGO) showAll(*thirdPersonGO, !hide);
}

// Skins paint the arms like the body, part by part.
void WeaponScript::DressSkin(int skin, int team) {
    if (!firstPersonGO || !Tess::IS) return;
    Asset<Material> worn = Tess::RM().playerSkin(skin, team);
    Ref<Object> arms = firstPersonGO->findBelow("Arms");
    if (!worn || !arms) return;
    for (const Ref<Renderer>& part : arms->getAllBelow<Renderer>(true)) part->setMaterial(worn);
}

void WeaponScript::Paint(int skin) {
    const Asset<Material> paint = skin >= 0 ? Tess::RM().weaponSkins[skin] : nullptr;
    if (!paint) return;
    for (const Ref<Object>& body : {firstPersonGO ? firstPersonGO->findBelow("Weapon") : nullptr, thirdPersonGO}) {
        if (Ref<Renderer> shown = body ? body->get<Renderer>() : nullptr) shown->setMaterial(paint);
    }
}

// Motions

void WeaponScript::play(const Asset<AnimationClip>& clip, float speed) {
    if (!_anim || !clip || !firstPersonGO->isActive()) return;
    _anim->rewind();    // resets parts that the last clip has moved and this one doesn't touch
    _anim->stop();
    _anim->play(clip);
    _anim->setSpeed(clip->name(), speed);
}

void WeaponScript::playFire() {
    const WeaponParamsObj* weapon = params();
    const bool isSwing = weapon && weapon->weaponGroup == WeaponGroup::melee;
    play(_aim && aimFireAnim ? aimFireAnim : fireAnim, isSwing ? weapon->speedAnimation : 1);
}

void WeaponScript::raise() {
    if (sight_ == zero) return;
    raised_ = moveTowards(raised_, _aim ? 1 : 0, frameTime() / raiseTime);
    firstPersonGO->transform().setLocalPosition(Vector3(-sight_.x, -sight_.y, -raisedNearer) *
                                                eased(raised_, Easing::smooth));
}

// While aiming, the weapon tilts about its sight, so that the sight stays on the target.
void WeaponScript::sway(Vector3 angles) {
    const Quaternion turn = rotationFromAngles(angles);
    const Vector3 sight = forward * (sight_.z - raisedNearer) * raised_;
    transform().setLocalPosition(sight - turn * sight);
    transform().setLocalRotation(turn);
}

void WeaponScript::Show() {
    if (_show) return;
    _show = true;
    play(pickupAnim);
}

float WeaponScript::drawTime() const { return pickupAnim ? pickupAnim->length : 0; }

void WeaponScript::Holster() {
    if (!_show) return;
    _show = false;
    play(holsterAnim);
}

// Sounds

void WeaponScript::playOnce(const Asset<AudioClip>& clip) {
    if (!_audio || !clip) return;
    _audio->loop = false;
    _audio->delay = 0;
    _audio->play(clip);
}

void WeaponScript::WeaponEmptyClip() { playOnce(empty); }

void WeaponScript::WeaponReloadSound() {
    const WeaponParamsObj* weapon = params();
    bool isTimed = reloadAnim && weapon && !weapon->reloadTime.empty();
    play(reloadAnim, isTimed ? reloadAnim->length / weapon->reloadTime[weapon->currentReloadTimeIndex] : 1);
    playOnce(reload);
}

void WeaponScript::playShot() {
    if (!_audio || !shot) return;
    _audio->loop = isLoopSound;
    if (isLoopSound) {
        cancel("SetAudioLoopFalse");
        invoke("SetAudioLoopFalse", loopAfterShot);
        if (_audio->isPlaying()) return;
    }
    _audio->delay = delaySound;
    _audio->play(shot);
}

void WeaponScript::SetAudioLoopFalse() {
    if (_audio) _audio->loop = false;
}

// A shot

Asset<Template> WeaponScript::projectileOf(int weapon) {
    const WeaponParamsObj* known = InventoryScript::findWeapon(weapon);
    return known ? known->bulletGo.get() : nullptr;
}

Shot WeaponScript::shotAt(Vector3 target) const {
    return {weaponId, (shotPointTr ? shotPointTr->transform() : transform()).position(), target};
}

void WeaponScript::PrimaryAttack(const Shot& shot, const Asset<DamageMessage>& hit) {
    WeaponShot(projectileOf(shot.weapon), shot, hit);
}

void WeaponScript::WeaponShot(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    playShot();
    if (delayBullet > 0)
        startRoutine(createBulletLater(projectile, shot, hit));
    else
        CreateBullet(projectile, shot, hit);
    playFire();
    showMuzzle();
    ejectShell();
}

// Turns each flash at random. A flash is visible for at least one frame, also on slow machines.
void WeaponScript::showMuzzle() {
    if (muzzleFlashGo) {
        muzzleFlashGo->transform().setLocalAngles({0, 0, randomFloat(0, 360)});
        muzzleFlashGo->setActive(true);
        flashUntil_ = gameTime() + (weaponConfig ? weaponConfig->muzzleTime : WeaponConfig().muzzleTime);
    }
    if (lightObj && qualityLevel() > 0) {
        lightObj->setEnabled(true);
        lightUntil_ = gameTime() + lampTime;
    }
    for (const Ref<ParticleSystem>& smoke : smoke_) {
        if (smoke) smoke->play();
    }
}

// Pulls the barrel back from a near wall, so that it doesn't stick out on the other side.
void WeaponScript::keepOutOfWalls() {
    if (!holder || !thirdPersonGO || !shotPointTr || !thirdPersonGO->parent()) return;
    const Transform& hand = thirdPersonGO->parent()->transform();
    const float length = shotPointTr->transform().localPosition().z + forearm;
    const Vector3 elbow = hand.position() - hand.forward() * forearm;
    auto wall = physics::raycast(elbow, hand.forward(), length, GameLayerMask::solid);
    thirdPersonGO->transform().setLocalPosition({0, 0, wall ? wall->distance - length : 0});
}

void WeaponScript::update() {
    if (thirdPersonGO && thirdPersonGO->isActive()) keepOutOfWalls();
    if (firstPersonGO && firstPersonGO->isActive()) raise();
    if (flashUntil_ > 0 && gameTime() >= flashUntil_) {
        flashUntil_ = 0;
        if (muzzleFlashGo) muzzleFlashGo->setActive(false);
    }
    if (lightUntil_ > 0 && gameTime() >= lightUntil_) {
        lightUntil_ = 0;
        if (lightObj) lightObj->setEnabled(false);
    }
}

Routine WeaponScript::createBulletLater(Asset<Template> projectile, Shot shot, Asset<DamageMessage> hit) {
    co_await seconds(delayBullet);
    CreateBullet(projectile, shot, hit);
}

void WeaponScript::CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    if (!projectile) return;
    Object& made = CachedObject::Instantiate(projectile, shot.from, lookRotation(shot.target - shot.from));
    if (Ref<BulletScript> bullet = made.get<BulletScript>()) {
        bullet->accuarcy = accuarcy;
        bullet->fatalDistance = fatalDistance;
        bullet->shooter = holder;
        bullet->shotPoint = shot.target;
    }
    made.sendRequired("SetDamageParam", hit);
}

void WeaponScript::ejectShell() {
    if (!shellGO || !shotPointTr) return;
    Ref<Object> port = shotPointTr->parent()->findBelow("Shells");
    const Transform& muzzle = (port ? port : shotPointTr)->transform();
    const Ref<ArmedPawn> own = ArmedPawn::own();
    const Ref<Camera> eyes = own ? own->cameraComp : Camera::main();
    if (!eyes || glm::distance(eyes->transform().position(), muzzle.position()) > seenShells) return;
    Object& shell = CachedObject::Instantiate(shellGO, muzzle.position(), muzzle.rotation());
    Ref<RigidBody> body = shell.get<RigidBody>();
    if (!body) return;
    Ref<CharacterController> feet = holder ? holder->get<CharacterController>() : nullptr;
    body->setAngularVelocity({9, 4, 0});
    body->setVelocity((feet ? feet->velocity() : zero) + muzzle.directionToWorld({1.8f, 1.6f, 0}));
}

}
