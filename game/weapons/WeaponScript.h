#pragma once

#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class AnimationClip;
class AudioClip;
class AudioSource;
class ClipPlayer;
class Light;
class ParticleSystem;
class WeaponConfig;
class WeaponParamsObj;

class WeaponBase : public Component {
    COMPONENT(WeaponBase, Component)
};

// A shot is aimed once, by its shooter. The weapon shows it, and the projectile flies it.
struct Shot {
    int weapon = -1;
    Vector3 from{0}, target{0};    // the target is where the shooter looks, before the spread of the weapon
};

// A weapon in the hands of an avatar, a monster or a turret: its models, sounds and motions, and the step from a shot to its
// projectile. The holder decides when the weapon fires and at what, and sets the damage.
class WeaponScript : public WeaponBase {
    COMPONENT(WeaponScript, WeaponBase)

public:
    // Models. The end of the barrel is the part "ShootPoint" of either model, with the "MuzzleFlash", a lamp and
    // smoke on it; shells come out at "Shells".
    Ref<Object> thirdPersonGO;              // part of the weapon's object; the avatar's hand takes it over
    Asset<Template> firstPersonGOPrefab;    // with the holder's arms
    Ref<Object> firstPersonGO;
    Asset<Template> shopGoPrefab;    // replaces thirdPersonGO in menus
    Asset<Template> shellGO;
    Asset<WeaponConfig> weaponConfig;

    Asset<AudioClip> shot, reload, empty;
    float delaySound = 0, delayBullet = 0;    // seconds from the shot
    bool isLoopSound = false;                 // the sound goes on while the trigger is held

    Asset<AnimationClip> pickupAnim, holsterAnim, reloadAnim, fireAnim, aimFireAnim, demoAnim;

    static Asset<Template> projectileOf(int weapon);    // none for weapons without a projectile

    // Set by the holder
    Ref<Pawn> holder;
    int weaponId = -1;
    float accuarcy = 0, fatalDistance = 1000;    // for the next projectile

    virtual bool canShoot() const;
    virtual void SetView(bool isThirdPerson);
    Shot shotAt(Vector3 target) const;    // from the muzzle
    virtual void WeaponShot(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit);
    virtual void CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit);
    virtual void PrimaryAttack(const Shot& shot, const Asset<DamageMessage>& hit);

    void WeaponEmptyClip();
    void WeaponReloadSound();
    void HideWeapon(bool hide);
    void Aim(bool on) { _aim = on; }    // moves the sight of the model to the middle of the view, or back
    void sway(Vector3 angles);          // degrees by which the weapon lags behind the view
    void Show();
    float drawTime() const;    // seconds until the weapon is ready after Show()
    void Holster();
    void Demo() { play(demoAnim); }
    void putAway();                        // removes the weapon with both models
    void DressSkin(int skin, int team);    // paints the hands
    void Paint(int skin);                  // paints the weapon; below 0: no paint
    void SetAudioLoopFalse();

protected:
    void created() override;
    void update() override;

    const WeaponParamsObj* params() const;
    bool isHeldHere() const;    // the local player holds the weapon
    void play(const Asset<AnimationClip>& clip, float speed = 1);
    void playFire();
    void playShot();
    void playOnce(const Asset<AudioClip>& clip);

private:
    Routine createBulletLater(Asset<Template> projectile, Shot shot, Asset<DamageMessage> hit);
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
    Vector3 sight_{0};                         // place of the sight while not aiming; zero: the model has no sight
    float raised_ = 0;                         // 0: at the hip, 1: at the eyes
    bool _aim = false, _show = false;
};

}
