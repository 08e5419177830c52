#pragma once

#include "game/rules/DamageMessage.h"

namespace tess {

class NetworkPlayer;

// Beside a NetworkView: what hurts others and is no weapon in somebody's hand, like a grenade, a mine or a monster. The client
// of a victim asks it whether a hit in its name can be true.
class Hazard {
public:
    struct Harm {
        int16_t cause = 0;    // a WeaponType
        float damage = 0;     // of one hit, at most
        float reach = 0;      // metres
        float pause = 0;      // seconds between two hits; 0: it bursts once
    };
    virtual ~Hazard() = default;
    virtual Harm harm() const = 0;
    // Others than its owner may use it, such as the gunner of a mounted gun.
    virtual bool isUsedBy(const Ref<NetworkPlayer>&) const { return false; }
};

}
