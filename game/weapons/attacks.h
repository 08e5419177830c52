#pragma once

#include "engine/base/maths.h"
#include "engine/net/CallInfo.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <limits>
#include <optional>
#include <string>

namespace tess {

class Pawn;
class ArmedPawn;
class NetworkView;

// A hit as the victim's client receives it. Any member may have sent it, with any numbers.
struct Attack {
    int16_t damage = 0;
    int killer = 0;    // as in DamageMessage
    int16_t weaponType = 0;
    bool isByNobody() const { return killer == 0; }
};

// The network id that the number of a killer stands for. The lowest number has no opposite.
inline int idOfKiller(int killer) { return std::abs(std::max(killer, -std::numeric_limits<int>::max())); }

// Returns the avatar, bot or monster with this network id; none when the sender of the call doesn't run that pawn.
Ref<Pawn> pawnOfSender(int id, const CallInfo& info);

// Returns an avatar or bot that the sender of the call runs and that may just have been that near to the place, or none.
Ref<ArmedPawn> avatarNear(
    const CallInfo& info, Vector3 place, float reach,
    const std::function<bool(ArmedPawn&)>& suits = [](ArmedPawn&) { return true; });

// The avatar or bot of the owner that has thrown or put down this new object, or none. Other clients ask once, when the object
// begins. An avatar that has jumped across the map brings nothing, unless `mayHaveJumped`.
Ref<ArmedPawn> bringerOf(const NetworkView& thing, const std::string& projectile, bool mayHaveJumped = false);

// True if the avatar of the member who owns the thing is dead.
bool isOwnerDead(const NetworkView& thing);

// A hit must name a killer that its sender runs: an avatar or a bot by its network id, a monster or a device by the negative
// one.
// The victim's own client reports gas, traps and falls, so it may name any killer or none.
bool mayHurt(const Pawn& victim, const Attack& attack, const CallInfo& info);

// The most damage that such a hit can deal.
int mostDamageOf(const Attack& attack, const Ref<ArmedPawn>& killer);

}
