#pragma once

namespace tess {

// Frames a second, measured over half a second.
class FrameMeter {
public:
    void frame(float frameTime, float timeScale) {
        left_ -= frameTime;
        if (frameTime > 0) {
            sum_ += timeScale / frameTime;
            ++frames_;
        }
        if (left_ > 0 || !frames_) return;
        fps = sum_ / static_cast<float>(frames_);
        reset();
    }
    void reset() {
        sum_ = 0;
        frames_ = 0;
        left_ = interval;
    }
    float fps = 0;

private:
    static constexpr float interval = 0.5f;
    float sum_ = 0, left_ = 0;
    int frames_ = 0;
};

}
