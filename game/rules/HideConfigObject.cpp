#include "game/rules/HideConfigObject.h"

#include "engine/base/Random.h"
#include "game/catalogue/WeaponParamsObj.h"

namespace tess {

EnumNames enumNames(HideConfigObject::StartTeam) { return {{"Spectator", -1}, {"Zombie", 0}, {"People", 1}}; }

void HideConfigObject::AmmoConfig::describe(Describe<AmmoConfig>& row) {
    row.field("ammoToSpawn", &AmmoConfig::ammoToSpawn).field("maxCount", &AmmoConfig::maxCount);
}

void HideConfigObject::WeaponConfig::describe(Describe<WeaponConfig>& row) {
    row.field("weaponToSpawn", &WeaponConfig::weaponToSpawn).field("maxCount", &WeaponConfig::maxCount);
}

void HideConfigObject::Ivents::describe(Describe<Ivents>& event) {
    event.field("desc", &Ivents::desc)
        .field("countPeople", &Ivents::countPeople)
        .field("chancIvent", &Ivents::chancIvent)
        .field("mulHPZombie", &Ivents::mulHPZombie)
        .field("mulHPPeople", &Ivents::mulHPPeople)
        .field("takeAwayAmmo", &Ivents::takeAwayAmmo)
        .field("canRespawn", &Ivents::canRespawn)
        .field("enterStartTeam", &Ivents::enterStartTeam);
}

int HideConfigObject::GetRandomIDGun() const {
    return weaponsToSpawn.empty() ? -1 : anyOf(weaponsToSpawn).weaponToSpawn->id;
}

void HideConfigObject::describe(Describe<HideConfigObject>& config) {
    config.field("preRoundDelay", &HideConfigObject::preRoundDelay)
        .field("RoundDelay", &HideConfigObject::RoundDelay)
        .field("nextMapTime", &HideConfigObject::nextMapTime)
        .field("nextTimeToCheckDaily", &HideConfigObject::nextTimeToCheckDaily)
        .field("deltaHudUpdate", &HideConfigObject::deltaHudUpdate)
        .field("panicSpeed", &HideConfigObject::panicSpeed)
        .field("panicSpeedIsHide", &HideConfigObject::panicSpeedIsHide)
        .field("panicSpeedDown", &HideConfigObject::panicSpeedDown)
        .field("moneyforkillplayer", &HideConfigObject::moneyforkillplayer)
        .field("moneyforkillzombie", &HideConfigObject::moneyforkillzombie)
        .field("ammoToSpawn", &HideConfigObject::ammoToSpawn)
        .field("weaponsToSpawn", &HideConfigObject::weaponsToSpawn)
        .field("events", &HideConfigObject::events)
        .field("SuperWeapon", &HideConfigObject::SuperWeapon);
}

}
