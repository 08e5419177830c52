#pragma once

#include "engine/base/List.h"
#include "engine/graphics/View.h"
#include "engine/scene/Template.h"
#include "game/rules/Arms.h"
#include "game/rules/Pawn.h"
#include "game/weapons/Mind.h"
#include "game/weapons/PlayerConfig.h"
#include "game/weapons/ballistics.h"

namespace tess {

class Animator;
class Camera;
class CharacterController;
class CharacterParamsObj;
class ItemDescObj;
class ItemPropsScript;
class WeaponParamsObj;
class WeaponScript;
class WeaponWorld;
struct Shot;

// The part of an avatar that its weapons and items know: what it carries, what it holds, and its shots. Weapons and items may
// use this class, but never PlayerScript.
class ArmedPawn : public Pawn, public Arms {
    COMPONENT(ArmedPawn, Pawn)

public:
    static Ref<ArmedPawn> own();    // the local player's avatar, or none
    Controls controls;              // in this frame
    Ref<Mind> mind;                 // decides for the avatar; copies have none
    bool isPlayedHere() const { return isOwn() || mind; }
    int onlineId = 0;    // id of its network view
    int health = 100, maxHealth = 100, armor = 0, maxArmor = 100;
    void AddHealth(int health, int armor);

    // Character
    Asset<PlayerConfig> playerConfig;      // for people
    const PlayerConfig& config() const;    // for people or zombies, by the avatar's team
    int16_t selectCharacter = 0;
    int characterLevel = 0, playerSkin = 0;
    virtual int wearer() const { return 1; }              // which dye of InventoryScript::dyes its skin is drawn with
    float spawnTime = 0;                                  // game time at which this life began
    const CharacterParamsObj* characterParams() const;    // none without catalogues

    // View
    Ref<Camera> cameraComp;
    Ref<Object> CamerasOBJECT;
    float rotationX = 0, rotationY = 0;    // yaw of the body, pitch of the view: up is positive
    float fieldOfView = 60, fieldOfViewAim = 30, fieldOfViewZoom = 15, zoom_value = 60;
    bool view3face = false;
    Ray getCamRay(bool offset) const;    // offset: the ray begins half a metre behind the eyes
    bool aimMode() const { return _aimMode; }
    bool aimsGun() const;    // false with a blade; only an aimed gun slows the avatar down
    void setAimMode(bool on);

    // States in which it can't use weapons
    bool paused = false;         // takes no input and stands still
    bool isHide = false;         // sits in a hiding place
    bool isSeated = false;       // sits in a vehicle, which carries it
    bool canUseWeapon = true;    // false while a card makes the avatar run
    bool grounded = true;
    Vector3 moveDir{0};    // velocity in the avatar's own frame

    // Quick inventory and weapon
    static constexpr int bomb = 26;    // number of the weapon that has a slot of its own
    List<FastInventar>& fastInventar() { return _inventory; }
    int currentWeapon = -1, currentWeaponSkin = -1;    // −1: empty hands; a skin below 0: no paint
    void takeCardRounds(int rounds);                   // adds them to each reserve, once for each supply
    void ChoseFastInventar(int slot);
    void ChoseFastInventarWheel(int shift);    // chooses the next weapon in that direction
    void ChangeWeaponSlot(int slot);
    void ChoseFirstAvailWeapon();
    void drawWeapon();    // the chosen one again, after its hands were empty
    void ChangeWeapon(int weapon, int skin);
    void RedrawWeapon();
    Asset<Template> throwingHand;                           // takes the gun's place while a grenade is thrown
    void GetNewWeapon(int weapon, int rounds, int skin);    // drops the weapon that had its slot
    void GiveRandomWeapon();                                // one of those that lie about in an infection
    void DropWeapon(int weapon);
    void RemoveWeapon(int weapon);
    bool hasWeapon(int weapon) const;    // in any slot
    bool canHold(int weapon) const;      // now, in this battle, on its side; other clients ignore its hits with other ones
    void GiveLotOfDrop(const List<FastInventar>& weapons);
    void PickupItemTrigger();                              // takes the weapon at its feet
    const WeaponParamsObj* currentWeaponParams() const;    // none with empty hands
    Ref<WeaponScript> weaponGOScript;                      // the weapon in its hands
    Ref<Object> weaponObjHand;                             // holds the weapon's model for other players

    // Items of the quick inventory
    bool canUse(const FastInventar& item) const;    // now, in this game type
    int itemCnt(int item) const;                    // uses left in this life
    int UseItemMagic(int item);                     // uses one up; 2 when it is too early or none is left
    bool DoUseMagic(int item, float value);    // false without an effect; a value other than 0 replaces the item's amount
    void UseGrenade();                         // throws the first grenade of its slots without spending it (for cards)
    bool canUseSpec(int item) const;
    void DoUseSpec(int item);
    bool CanPlace(const Ref<ItemPropsScript>& item) const;
    // Another client counts what the avatar throws and puts down. False if it can't have one more in this life. After a change of
    // side, things of the other side may still be on their way.
    bool takeThing(const std::string& thing, bool hasTurned);
    List<Ref<Object>> ownedSpec;    // devices that it has put down
    void ClearSpec();

    // Asked on copies, for each grenade, shell, rocket and missile that the avatar lets fly. False if it can't have so many.
    virtual bool takeLaunch(const std::string& /*projectile*/) { return true; }
    virtual double lateness() { return 0; }       // seconds by which the line of its client may delay messages now
    virtual void seeHealing(int /*health*/) {}    // another client sees that something heals the avatar

    // Shots and ammunition
    Shot aimedShot(const Ray& look, float range) const;    // needs a weapon in its hands
    float nextShotTime = 0, lastShotTime = 0;
    float shotSpread() const;    // degrees, as the crosshair shows it
    void ReloadGun();
    bool rechargingWeapon = false;
    float rechargeProgress() const;                  // 0 to 1
    void GetNewBullets(int amount);                  // for each weapon; 0: the weapon's own pickup amount
    bool needsBullets() const;                       // false when all reserves are full
    bool hasLimitedAmmo() const;                     // false: each reload fills the clip
    void renewItems();                               // all of its items can be used again
    void RestoreBullets(const std::string& code);    // two digits in the server's code for each kind of ammunition
    int touchedWeapon() const;                       // the weapon that it stands on and may take; −1: none
    bool hasLoadedGun() const;

protected:
    void triggerStayed(Collider& other) override;
    void triggerLeft(Collider& other) override;

    void fillQuickInventory();
    void renewSupplies(bool isNewLife);
    void fire();
    void updateAim();
    void updateReload();

    Ref<Animator> animator;
    Ref<CharacterController> controller;
    Asset<PlayerConfig> _playerConfig;
    Ref<WeaponWorld> _touchWeapon;

private:
    static constexpr int closeQuarters = 0, firstGun = 1, bombSlot = 2;
    static int slotOfWeapon(int weapon);
    int paintOf(int weapon, int skinCode) const;
    Asset<Template> modelOf(int weapon) const;
    FastInventar inSlot(int slot) const;    // empty when there is no such slot
    bool mayUse(const ItemDescObj& item) const;
    void hold(WeaponScript& weapon);    // puts its model before the player's eyes or into the figure's hand
    Routine _ThrowGrenade(Asset<Template> item, float damage);
    Routine showThrow(Asset<Template> item);
    void _CreateShot(const Shot& shot);

    // Calls from other clients
    void _GiveLotOfDrop(const std::vector<int>& weapons, const CallInfo& info);
    void _UseItemMagic(int item, const CallInfo& info);
    void _CreateShotMin(Vector3 direction, const CallInfo& info);
    void _CreateRechargeSound(int weapon, const CallInfo& info);
    void _CreateEmptyClipEvent(int weapon, const CallInfo& info);

    bool _aimMode = false, _sniperMode = false;
    Asset<Template> heldModel_;
    Ref<WeaponScript> hand_;    // the throwing hand, during a throw
    ballistics::Scatter scatter_;
    float rechargingWeaponStart = 0;
};

}
