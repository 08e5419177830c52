#pragma once

#include <algorithm>
#include <vector>

namespace tess {

// How many of its display's pixels a device can draw in time: all of them at first, and fewer while frames take over 25 ms.
// Now and then it tries more again.
class Sharpness {
public:
    double part() const { return part_; }    // of the pixels along each side

    // The display's pixels in a unit of the page change with the display and with the browser's zoom.
    void add(double frameSeconds, double pixelsPerUnit) {
        constexpr size_t frames = 60;
        constexpr double tooLong = 0.025, good = 0.019, step = 0.8;
        const double least = std::clamp(1 / pixelsPerUnit, 0.5, 1.0);
        part_ = std::max(part_, least);
        frames_.push_back(frameSeconds);
        if (frames_.size() < frames) return;
        // The middle one: a single long frame has other reasons.
        std::nth_element(frames_.begin(), frames_.begin() + frames / 2, frames_.end());
        const double usual = frames_[frames / 2];
        frames_.clear();
        goodInRow_ = usual < good ? goodInRow_ + 1 : 0;
        if (usual > tooLong) {
            if (part_ == triedLast_) patience_ *= 2;    // more was too much
            part_ = std::max(part_ * step, least);
        } else if (part_ < 1 && goodInRow_ >= patience_) {
            triedLast_ = part_ = std::min(part_ / step, 1.0);
            goodInRow_ = 0;
        }
    }

private:
    double part_ = 1, triedLast_ = 0;
    int goodInRow_ = 0, patience_ = 10;    // in steps of 60 frames
    std::vector<double> frames_;
};

}
