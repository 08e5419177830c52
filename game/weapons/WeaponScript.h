#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class AnimationClip;
class AudioSource;
class ClipPlayer;
class Light;
class ParticleSystem;
class WeaponConfig;
class WeaponParamsObj;

class WeaponBase : public Component {
    COMPONENT(WeaponBase, Component)
};

// A weapon in somebody's hands: its models, sounds and motions, and the way from a shot to its projectile. Whoever holds it
// decides when it is fired, and what a hit is worth.
class WeaponScript : public WeaponBase {
    COMPONENT(WeaponScript, WeaponBase)

public:
    // What it looks like. The end of the barrel is the part "ShootPoint" of either model, with the "MuzzleFlash", a lamp and
    // smoke on it; shells come out at "Shells".
    Ref<Object> thirdPersonGO;              // below it; the avatar takes it in his hand
    Asset<Template> firstPersonGOPrefab;    // with the arms of the one who holds it
    Ref<Object> firstPersonGO;
    Asset<Template> shopGoPrefab;    // for the menus, instead of thirdPersonGO
    Asset<Template> shellGO;
    Asset<WeaponConfig> weaponConfig;

    Asset<AudioClip> shot, reload, empty;
    float delaySound = 0, delayBullet = 0;    // seconds from the shot
    bool isLoopSound = false;                 // goes on while it is fired

    Asset<AnimationClip> pickupAnim, holsterAnim, reloadAnim, fireAnim, aimFireAnim, demoAnim;

    static Asset<Template> projectileOf(int weapon);    // none for what has none

    // Set by the one who holds it.
    Ref<Pawn> holder;
    int weaponId = -1;
    float accuarcy = 0, fatalDistance = 1000;    // for the next projectile

    virtual bool canShoot() const;
    virtual void SetView(bool isThirdPerson);
    virtual void WeaponShot(const Asset<Template>& projectile, Vector3 target, const Asset<DamageMessage>& hit);
    virtual void CreateBullet(const Asset<Template>& projectile, Vector3 from, Vector3 target,
                              const Asset<DamageMessage>& hit);
    virtual void PrimaryAttack(int weapon, Vector3 target, const Asset<DamageMessage>& hit);

    void WeaponEmptyClip();
    void WeaponReloadSound();
    void HideWeapon(bool hide);
    void Aim(bool on) { _aim = on; }    // brings the sight of its model to the middle of the view, or takes it away
    void sway(Vector3 angles);          // as it lags behind the view
    void Show();
    float drawTime() const;    // seconds until it is up
    void Holster();
    void Demo() { play(demoAnim); }
    void putAway();                        // for good, with both models
    void DressSkin(int skin, int team);    // of the hands
    void Paint(int skin);                  // of the weapon; below 0 it stays as it is
    void SetAudioLoopFalse();

protected:
    void created() override;
    void update() override;

    const WeaponParamsObj* params() const;
    bool isHeldHere() const;    // by the local player
    void play(const Asset<AnimationClip>& clip, float speed = 1);
    void playFire();
    void playShot();
    void playOnce(const Asset<AudioClip>& clip);

private:
    Routine createBulletLater(Asset<Template> projectile, Vector3 from, Vector3 target, Asset<DamageMessage> hit);
    void showMuzzle();
    void keepOutOfWalls();
    void raise();
    void ejectShell();

    Ref<AudioSource> _audio;
    Ref<ClipPlayer> _anim;
    Ref<Object> shotPointTr, muzzleFlashGo;
    Ref<Light> lightObj;
    std::vector<Ref<ParticleSystem>> smoke_;
    float flashUntil_ = 0, lightUntil_ = 0;    // game time
    Vector3 sight_{0};                         // where it is while nobody aims; zero without one
    float raised_ = 0;                         // 0 to 1: at the eyes
    bool _aim = false, _show = false;
};

}
