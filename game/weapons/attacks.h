#pragma once

#include "engine/net/CallInfo.h"

#include <optional>

namespace tess {

class Pawn;
class ArmedPawn;

// A hit as it comes to the client of its victim. Its sender may be anybody.
struct Attack {
    int16_t damage = 0;
    int killer = 0;            // as in DamageMessage
    int16_t weaponType = 0;
    bool isByNobody() const { return killer == 0; }
};

// The avatar, bot or monster with that network id; none when the sender of the call doesn't run it.
Ref<Pawn> pawnOfSender(int id, const CallInfo& info);

// A hit names a killer that its sender runs: an avatar or a bot by its network id, a monster or a device by the negative one.
// The victim's own client finds out about gas, traps and falls, so it may name anybody or nobody.
bool mayHurt(const Pawn& victim, const Attack& attack, const CallInfo& info);

// The client that runs a pawn knows of traps and bursts. All others need a weapon that freezes.
bool mayFreeze(const Pawn& victim, float seconds, const CallInfo& info);

// What a hit of that kind can deal; nobody gets more for it.
int mostDamageOf(const Attack& attack, const Ref<ArmedPawn>& killer);

}
