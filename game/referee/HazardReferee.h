#pragma once

#include "game/referee/Flight.h"
#include "game/referee/Hazard.h"
#include "game/referee/ShotReferee.h"

namespace tess {

// Judges hits by things that aren't held: what flies and bursts, and what lies, stands or runs somewhere. As with ShotReferee, an
// empty text means that an honest client can have sent the hit.
struct HazardReferee {
    const Way& victim;
    double late = 0;     // seconds by which the line of the hazard's owner may have delayed the hit
    double since = 0;    // the owner may have seen the victim where it was since then
    Sight reaches;       // true if a blast at the first place hurts somebody whose chest is at the second one

    std::string objectionToBlast(const Flight& flight) const;
    std::string objectionToHarm(const Hazard::Harm& harm, Vector3 place, int damage) const;

private:
    bool isHit(const std::vector<Vector3>& middles, float reach, bool isStoppedByWalls) const;
};

}
