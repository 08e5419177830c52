#include "game/referee/Evidence.h"

#include <algorithm>

namespace tess {

// Below zero for hits that this client hasn't seen, or that were on their way when the owner last told his health. The healing that
// these hits seemed to be is given back.
void Evidence::told(int lacks, double now) {
    int healed = damage_ - lacks;
    for (Budget* budget : {&quick_, &whole_}) {
        if (toldAt_ >= 0) budget->left = std::min(budget->most, budget->left + (now - toldAt_) * budget->perSecond);
        healed = std::min(healed, static_cast<int>(budget->left));
    }
    toldAt_ = now;
    for (Budget* budget : {&quick_, &whole_}) budget->left -= healed;
    damage_ -= healed;
}

}
