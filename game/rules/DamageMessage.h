#pragma once

#include "engine/base/Type.h"

namespace tess {

class Object;
class Pawn;

// Causes of damage that are no weapon of the catalogue.
namespace WeaponType {
enum : int16_t { Melee = -1, Kick = -2, Grenade = -3, Bot = -4, LandMine = -5, Damn = -6, Air = -7, Gravity = -10 };
}

// A hit. The message "ApplyDamage" brings it to the object that was hit; receivers may keep it.
class DamageMessage : public Resource {
    RECORD(DamageMessage, Resource)

public:
    Ref<Pawn> attacker;
    int16_t damage = 0;        // 0 on copies of a shot; only the shooter's own shot does damage
    int id_killer = 0;         // network id of an avatar, or minus the id of a monster or device; 0: nobody
    int16_t weaponType = 0;    // number of a weapon, or a WeaponType
    int team = -1;             // the attacker's team
    Vector3 damagePos{0};
    Vector3 damageDir{0};    // direction from the victim to the attacker, or normal of the surface that was hit
    int16_t delay = 0;       // time until the explosion, in hundredths of a second
    Ref<Object> tr;          // object of the collider that was hit
};

// Sent with the message "Freeze".
class FreezeStruct : public Resource {
    RECORD(FreezeStruct, Resource)

public:
    int team = -1;
    float freezeTime = 0;    // seconds
};

}
