#include "game/referee/Evidence.h"

#include <algorithm>

namespace tess {

// An avatar may stand in a heal zone unhurt, which helps it no further than all its medkits.
void Evidence::seeHealing(int health) {
    constexpr double most = 300;
    left_ = std::max(left_, std::min(left_ + health, unseen_.atOnce + most));
}

// Below zero for hits that this client hasn't seen, or that were on their way when the owner last told his health. The healing that
// these hits seemed to be is given back.
void Evidence::told(int lacks, double now) {
    if (toldAt_ >= 0 && left_ < unseen_.atOnce) left_ = std::min(unseen_.atOnce, left_ + (now - toldAt_) * unseen_.steadily);
    toldAt_ = now;
    const int healed = std::min(damage_ - lacks, static_cast<int>(left_));
    left_ -= healed;
    damage_ -= healed;
}

}
