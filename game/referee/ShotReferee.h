#pragma once

#include "game/referee/Way.h"

namespace tess {

// Judges hits by weapons in hand, without a scene: two tables of times and places, and the walls between them, replay each of its
// answers. An objection is a text for the log, and an empty one means that an honest client can have sent the hit.
struct ShotReferee {
    const Way& shooter;
    const Way& victim;
    double now = 0;
    double late = 0;     // seconds since the shooter's last record, or by which his line may have delayed the hit
    double since = 0;    // the shooter may have seen the victim where it was since then

    std::string objectionToPlace(float reach) const;    // metres
    // `aroundVictim`: metres by which the hit may miss the victim's copy.
    std::string objectionToSight(float aroundVictim, const Sight& isFree) const;
};

// True if others may have seen an avatar since then at a place that suits. Copies run on for a moment, and stand a stride beside
// their avatars.
bool mayBeSeen(const Way& way, double since, float stride, const Sight& isFree, const std::function<bool(Vector3)>& suits);

}
