#include "game/referee/Evidence.h"

#include <algorithm>

namespace tess {

void Evidence::told(int lacks, int survivable, float now) {
    // People can live through 600 points: 300 at once are the medkits and the card of a life, 20 a second some heal zones.
    const float atOnce = static_cast<float>(survivable) / 2, steadily = static_cast<float>(survivable) / 30;
    healing_ = toldAt_ < 0 ? atOnce : std::min(atOnce, healing_ + (now - toldAt_) * steadily);
    toldAt_ = now;
    // Below zero for hits that this client hasn't seen, or that were on their way when the owner last told his health.
    const int healed = std::min(damage_ - lacks, static_cast<int>(healing_));
    damage_ -= healed;
    healing_ -= static_cast<float>(healed);
}

}
