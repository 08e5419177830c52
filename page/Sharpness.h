#pragma once

#include <algorithm>
#include <vector>

namespace tess {

// How many of its display's pixels a phone can draw in time: all of them at first, and fewer while frames take over 25 ms.
// Now and then it tries more again.
class Sharpness {
public:
    explicit Sharpness(double pixelsPerUnit) : least_(std::max(0.5, 1 / pixelsPerUnit)) {}

    double part() const { return part_; }    // of the pixels along each side

    void add(double frameSeconds) {
        constexpr size_t frames = 60;
        constexpr double tooLong = 0.025, good = 0.019, step = 0.8;
        frames_.push_back(frameSeconds);
        if (frames_.size() < frames) return;
        // The middle one: a single long frame has other reasons.
        std::nth_element(frames_.begin(), frames_.begin() + frames / 2, frames_.end());
        const double usual = frames_[frames / 2];
        frames_.clear();
        goodInRow_ = usual < good ? goodInRow_ + 1 : 0;
        if (usual > tooLong) {
            if (part_ == triedLast_) patience_ *= 2;    // more was too much
            part_ = std::max(part_ * step, least_);
        } else if (part_ < 1 && goodInRow_ >= patience_) {
            triedLast_ = part_ = std::min(part_ / step, 1.0);
            goodInRow_ = 0;
        }
    }

private:
    const double least_;
    double part_ = 1, triedLast_ = 0;
    int goodInRow_ = 0, patience_ = 10;    // in steps of 60 frames
    std::vector<double> frames_;
};

}
