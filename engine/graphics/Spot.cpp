#include "engine/graphics/Spot.h"

#include "engine/base/Random.h"
#include "engine/graphics/ribbon.h"

#include <cmath>

namespace tess {

Spot::Spot() {
    repeats = false;
    setPixels(pixels_);
}

void Spot::describe(Describe<Spot>& spot) {
    spot.field("colors", &Spot::colors)
        .field("falloff", &Spot::falloff)
        .field("rays", &Spot::rays)
        .field("noise", &Spot::noise)
        .property("pixels", &Spot::pixels, &Spot::setPixels)
        .property("frames", &Spot::frames, &Spot::setFrames);
}

void Spot::setPixels(int pixels) {
    pixels_ = std::max(pixels, 1);
    setSize(pixels_ * frames_, pixels_);
}

void Spot::setFrames(int frames) {
    frames_ = std::max(frames, 1);
    setSize(pixels_ * frames_, pixels_);
}

Picture Spot::make() const {
    Picture picture(width(), height());
    Random random(1);    // a fixed seed gives the same picture each time
    for (int frame = 0; frame < frames_; ++frame) {
        constexpr int bumps = 9;
        float rim[bumps];
        for (float& bump : rim) bump = random.between(-noise, noise);
        for (int y = 0; y < pixels_; ++y) {
            for (int x = 0; x < pixels_; ++x) {
                Vector2 place = Vector2(x + 0.5f, y + 0.5f) / (pixels_ * 0.5f) - 1.0f;
                float turn = std::atan2(place.y, place.x) / glm::two_pi<float>() + 0.5f;
                float distance = glm::length(place) * (1 + noise);
                if (rays > 0)
                    distance *= 1 + 2.5f * (1 - std::abs(std::cos(turn * glm::pi<float>() * static_cast<float>(rays))));
                int bump = static_cast<int>(turn * bumps) % bumps;
                distance += rim[bump] + random.between(-noise, noise) * 0.3f;
                picture.set(frame * pixels_ + x, y, toBytes(colorAt(colors, 1 - std::pow(clamp01(1 - distance), falloff))));
            }
        }
    }
    return picture;
}

const Asset<Texture>& softGlow() {
    static const auto& glow = *new Asset<Texture>([] {
        auto spot = tess::make<Spot>();
        spot->falloff = 2.4f;
        return spot;
    }());
    return glow;
}

}
