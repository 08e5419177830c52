#pragma once

#include "engine/scene/Component.h"

namespace tess {

class NetworkPlayer;

// A component beside a NetworkView, for mines, turrets, monsters and other things that hurt players and aren't held as a weapon.
// The victim's client asks it whether a hit in its name is possible. Grenades have a Flight instead.
class Hazard {
public:
    struct Harm {
        int16_t cause = 0;    // a WeaponType
        float damage = 0;     // most damage of one hit
        float reach = 0;      // metres
        float pause = 0;      // seconds between two hits; 0: only one hit
        bool isStoppedByWalls = true;
        float speed = 0;      // metres a second; a copy may stand where it was a moment ago
        float armedIn = 0;    // seconds until it can hurt, for what is put down
    };
    virtual ~Hazard() = default;
    virtual Harm harm() const = 0;
    // True for the member who may cause hits with it: its owner, but the gunner of a mounted gun, which belongs to the room.
    virtual bool isUsedBy(const Ref<NetworkPlayer>&, bool isOwner) const { return isOwner; }
};

}
