#pragma once

#include <algorithm>

namespace tess {

// A budget that fills up with time.
class Allowance {
public:
    Allowance(double perSecond, double most) : perSecond_(perSecond), most_(most), left_(most) {}
    // False, with nothing taken, when the budget is too small. `now` is in seconds; a clock that is set back fills nothing.
    bool take(double amount, double now) {
        left_ = std::min(most_, left_ + std::max(now - last_, 0.0) * perSecond_);
        last_ = now;
        if (left_ < amount) return false;
        left_ -= amount;
        return true;
    }

private:
    double perSecond_, most_, left_;
    double last_ = 0;
};

}
