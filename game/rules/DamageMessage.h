#pragma once

#include "engine/base/Type.h"

namespace tess {

class Object;
class Pawn;

// What did it, where that was no weapon of the catalogue.
namespace WeaponType {
enum : int16_t { Melee = -1, Kick = -2, Grenade = -3, Bot = -4, LandMine = -5, Damn = -6, Air = -7, Gravity = -10 };
}

// A hit, in the message "ApplyDamage" to what was hit. Who gets it may keep it.
class DamageMessage : public Resource {
    RECORD(DamageMessage, Resource)

public:
    Ref<Pawn> attacker;
    int16_t damage = 0;        // 0 on every copy of a shot but the shooter's
    int id_killer = 0;         // an avatar's network id, or the negative one of a monster or a device; 0: nobody
    int16_t weaponType = 0;    // a weapon's number, or a WeaponType
    int team = -1;             // of the attacker
    Vector3 damagePos{0};
    Vector3 damageDir{0};    // from there towards the attacker, or the normal of what was hit
    int16_t delay = 0;       // fuse, in hundredths of a second
    Ref<Object> tr;          // that the hit collider is on
};

// In the message "Freeze".
class FreezeStruct : public Resource {
    RECORD(FreezeStruct, Resource)

public:
    int team = -1;
    float freezeTime = 0;    // seconds
};

}
