#pragma once

#include "engine/base/List.h"
#include "engine/graphics/View.h"
#include "engine/scene/Template.h"
#include "game/catalogue/FastInventar.h"
#include "game/rules/Pawn.h"
#include "game/weapons/ItemUses.h"
#include "game/weapons/Mind.h"
#include "game/weapons/PlayerConfig.h"
#include "game/weapons/ballistics.h"

#include <map>
#include <set>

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

// Whoever carries weapons and items: what he has, what is in his hands, and his shots. Weapons and items know no more of him.
class ArmedPawn : public Pawn {
    COMPONENT(ArmedPawn, Pawn)

public:
    static Ref<ArmedPawn> own();    // the local player's avatar; none while he has none
    Controls controls;              // of this frame
    Ref<Mind> mind;                 // plays it; copies have none
    bool isPlayedHere() const { return isOwn() || mind; }
    int onlineId = 0;    // of its network view
    int health = 100, maxHealth = 100, armor = 0, maxArmor = 100;
    void AddHealth(int health, int armor);
    int damageTaken = 0;    // in this life, as far as this client has seen it

    // What it is
    Asset<PlayerConfig> playerConfig;      // of the template
    const PlayerConfig& config() const;    // the one in force
    int16_t selectCharacter = 0;
    int characterLevel = 0, playerSkin = 0;
    virtual int wearer() const { return 1; }              // of its skin: people are told apart by their colours
    float spawnTime = 0;                                  // game time at which this life began
    const CharacterParamsObj* characterParams() const;    // none without catalogues

    // Where it looks
    Ref<Camera> cameraComp;
    Ref<Object> CamerasOBJECT;
    float rotationX = 0, rotationY = 0;    // yaw of the body, pitch of the view: up is positive
    float fieldOfView = 60, fieldOfViewAim = 30, fieldOfViewZoom = 15, zoom_value = 60;
    bool view3face = false;
    Ray getCamRay(bool offset) const;    // offset: begins half a metre behind the eyes
    bool aimMode() const { return _aimMode; }
    void setAimMode(bool on);
    void DrawAims() {}

    // What keeps it from using anything
    bool paused = false;         // takes no input and stands still
    bool isHide = false;         // in a hiding place
    bool isSeated = false;       // in a vehicle, which carries it
    bool canUseWeapon = true;    // not while a card makes it run
    bool grounded = true;

    // Quick inventory and weapon
    static constexpr int bomb = 26;    // a weapon that nobody drops for another one
    List<FastInventar>& fastInventar() { return _inventory; }
    int chosenFastInventar = -1;
    int currentWeapon = -1, currentWeaponSkin = -1;    // below 0 it has no paint
    List<int> bullets, clips;    // by weapon: in reserve, in the gun
    void takeCardRounds(int rounds);    // for each weapon, once for each supply
    std::map<int, int> _weaponPickup;
    void ChoseFastInventar(int slot);
    void ChoseFastInventarWheel(int shift);    // to the next weapon
    void ChangeWeaponSlot(int slot);
    void ChoseFirstAvailWeapon();
    void ChangeWeapon(int weapon, int skin);
    void RedrawWeapon();
    Asset<Template> throwingHand;                           // a weapon of its own, for the moment of a throw
    void GetNewWeapon(int weapon, int rounds, int skin);    // the gun in its place falls down
    void GiveRandomWeapon();                                // of those that an infection lays out
    void DropWeapon(int weapon);
    void RemoveWeapon(int weapon);
    bool hasWeapon(int weapon) const;    // in whichever slot
    bool HasWeaponPickup(int weapon) const { return _weaponPickup.contains(weapon); }
    void GiveLotOfDrop(const List<FastInventar>& weapons);
    void PickupItemTrigger();                              // the weapon at its feet
    const WeaponParamsObj* currentWeaponParams() const;    // none with empty hands
    Ref<WeaponScript> weaponGOScript;                      // in its hands
    Ref<Object> weaponObjHand;                             // where others see it

    // Items of the quick inventory
    bool canUse(const FastInventar& item) const;    // this pawn, at this moment
    int itemCnt(int item) const;                    // that are left for this life
    int UseItemMagic(int item);                     // spends one; 2: it can't
    bool DoUseMagic(int item, float value);         // whether it changed anything; a `value` counts for the item's own
    void UseGrenade();                              // the first one in its slots, whatever it has used before
    bool canUseSpec(int item) const;
    void DoUseSpec(int item);
    bool CanPlace(const Ref<ItemPropsScript>& item) const;
    List<Ref<Object>> ownedSpec;    // what it has put down
    void ClearSpec();

    // Shots and ammunition
    void CreateShot(Vector3 from, Vector3 direction, int weapon);
    Vector3 calcShotPoint(Vector3 from, Vector3 direction, float distance) const;
    float nextShotTime = 0, lastShotTime = 0;
    float shotSpread() const;    // degrees, as the crosshair shows it
    void ReloadGun();
    bool rechargingWeapon = false;
    float rechargeProgress() const;                  // 0 to 1
    void GetNewBullets(int amount);                  // 0: as many as each weapon takes
    bool needsBullets() const;                       // for any weapon that there is
    bool hasLimitedAmmo() const;                     // else each reload fills the clip
    void RestoreBullets(const std::string& code);    // two digits of the server's for each kind
    bool touchesWeapon() const;                      // that it may take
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
    static constexpr int closeQuarters = 0, firstGun = 1;    // slots
    static int slotOfWeapon(int weapon);
    int paintOf(int weapon, int skinCode) const;
    Asset<Template> modelOf(int weapon) const;
    FastInventar inSlot(int slot) const;    // nothing where there is no such slot
    bool mayUse(const ItemDescObj& item) const;
    void hold(WeaponScript& weapon);    // where its player or others see it
    Routine _ThrowGrenade(Asset<Template> item, float damage);
    Routine showThrow(Asset<Template> item);
    void _CreateShot(Vector3 point);

    // Calls from other clients
    void _GiveLotOfDrop(const std::vector<int>& weapons, const CallInfo& info);
    void _UseItemMagic(int item, const CallInfo& info);
    void _CreateShotMin(const CallInfo& info);
    void _CreateRechargeSound(int weapon, const CallInfo& info);
    void _CreateEmptyClipEvent(int weapon, const CallInfo& info);

    List<FastInventar> _inventory = List<FastInventar>(10);
    ItemUses itemUses_;
    std::set<int> usedSpec_;    // in this life
    bool _aimMode = false, _sniperMode = false;
    Asset<Template> heldModel_;
    Ref<WeaponScript> hand_;    // while it throws
    ballistics::Scatter scatter_;
    float rechargingWeaponStart = 0;
    int cardRounds_ = 0;    // in `bullets`, for each weapon
};

}
