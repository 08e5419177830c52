#pragma once

#include <algorithm>
#include <cmath>
#include <optional>

namespace tess {

// A wheel of things that are repeated without an end. It turns, and stops with a chosen thing in the middle.
struct CaseWheel {
    float width = 1;    // width of one thing
    int things = 0;
    float initialSpeed = 600;    // units a second
    float slowDown = 100;        // slowdown per second, until half of the speed is left; then the wheel brakes for its end

    float place = 0, speed = 0;       // the distance that the wheel has turned
    std::optional<float> end = {};    // the distance at which it stops

    bool isTurning() const { return speed > 0; }
    float length() const { return width * static_cast<float>(things); }

    void spin() {
        speed = initialSpeed;
        end.reset();
    }

    void stopAt(int thing) {
        const float half = initialSpeed / 2;
        const float slowing = (initialSpeed * initialSpeed - half * half) / (2 * slowDown),
                    braking = half * half / (2 * brake());
        const float least = place + slowing + braking;
        const float there = width * static_cast<float>(thing);
        end = there + length() * std::ceil((least - there) / length());
    }

    void turn(float seconds) {
        if (!isTurning()) return;
        if (end) {
            constexpr float slowest = 20;
            speed = std::max(initialSpeed / 2, speed - slowDown * seconds);
            speed = std::min(speed, std::max(slowest, std::sqrt(2 * brake() * (*end - place))));
        }
        place += speed * seconds;
        if (end && place >= *end) skip();
    }

    void skip() {
        if (end) place = *end;
        speed = 0;
    }

    // Distance of a thing from the middle, positive to the right.
    float distanceOf(int thing) const { return std::remainder(width * static_cast<float>(thing) - place, length()); }
    int middle() const { return things > 0 ? static_cast<int>(std::lround(place / width)) % things : 0; }

    float brake() const { return 2 * slowDown; }
};

}
