#pragma once

#include "engine/base/maths.h"
#include "game/referee/Firing.h"
#include "game/referee/Victim.h"

namespace tess {

class NetworkPlayer;
struct Attack;

bool blastReaches(Vector3 blast, Vector3 victim);    // false behind a wall

// Judges a hit of this member that doesn't come from a weapon in hand, but from a thrown grenade, or from a Hazard. An empty
// objection means that an honest client can have sent the hit. `late` is the delay of his line, and `harms` belong to the victim.
std::string objectionToHazard(const Attack& attack, const Victim& victim, const Ref<NetworkPlayer>& member, double late,
                              Harms& harms);

// The same for the blast of something that this member has let fly. No projectile stands for a grenade from the hand. The
// objection tells for each such flight why it can't have caused the hit.
std::string objectionToBlast(const std::string& projectile, const Victim& victim, const Ref<NetworkPlayer>& member,
                             double late);

}
