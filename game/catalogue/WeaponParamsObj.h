#pragma once

#include "game/catalogue/CatalogueRecord.h"
#include "game/catalogue/kinds.h"
#include "game/core/references.h"

namespace tess {

// A weapon's values. Its tables have a value for each upgrade level. The current values follow the local player's upgrades,
// and all avatars on this client use them.
class WeaponParamsObj : public CatalogueRecord {
    RECORD(WeaponParamsObj, CatalogueRecord)

public:
    bool show = true;
    std::string desc;
    TexureRef icon, hudicon;
    GORef go, bulletGo;
    int weaponType = 0;      // how the avatar holds it: 0 in a fist, 1 pistols, 2 long guns, 3 on the shoulder
    int UsingBullets = 0;    // rounds that each shot uses
    BulletGroup bulletGroup = BulletGroup::none;
    List<int> clipSize;
    int currentClipSizeIndex = 0;
    int puckupAmount = 50;
    int maxAmount = 100;
    List<int> initialAmountArray;
    int initialAmountIndex = 0;
    int initialAmount = 50;
    bool gibs = false;    // monsters killed by this weapon burst
    List<float> reloadTime;
    int currentReloadTimeIndex = 0;
    int BulletsType = 0;
    List<float> DeltaShotArray;    // seconds between shots
    float speedAnimation = 1;
    int currentDeltaShotIndex = 0;
    float DeltaShot = 0;
    List<float> Damage;    // at the first and at the last level of a character
    int currentDamageIndex = 0;
    List<float> AccuracyArray;    // spread in degrees
    int currentAccuracyIndex = 0;
    float Distance = 0;
    int Type = 0;
    float fatalDistance = 0;    // metres from which on bullets lose their force
    float Accuracy = 0;
    bool showAccuracy = false;
    float AccuracyOffset = 0.5f;    // spread that each shot adds
    float AccuracyRestore = 1;
    WeaponGroup weaponGroup = WeaponGroup::melee;
    int page = 0;
    bool hidden = false, saveWeapon = false;
    int needLevel = 0;
    int order = 0;
    bool sniper = false;    // the player aims through a scope
    bool heavy = false;     // the avatar can't sprint with this weapon
    bool autoFire = true;
    int price = 0;    // in coins
    WeaponFlags weaponFlags = WeaponFlags::none;
    CaseType caseType = CaseType::none;

    // Sets the upgrade levels, each limited to its table, and the values that follow from them.
    void setLevels(int damage, int accuracy, int deltaShot, int clip);

    void loaded() override;
};

}
