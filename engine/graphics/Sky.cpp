#include "engine/graphics/Sky.h"

#include "engine/graphics/Environment.h"

#include <cmath>

namespace tess {

const Batch& Sky::dome(const Environment& environment, float radius) {
    Vector3 horizon(environment.horizon.r, environment.horizon.g, environment.horizon.b);
    Vector3 zenith(environment.zenith.r, environment.zenith.g, environment.zenith.b);
    if (made_[0] == horizon && made_[1] == zenith && radius_ == radius) return dome_;
    made_[0] = horizon;
    made_[1] = zenith;
    radius_ = radius;

    constexpr int turns = 12;
    constexpr float heights[] = {-90, 0, 3, 7, 12, 18, 25, 35, 90};
    dome_.clear();
    auto corner = [&](float height, int turn) {
        float angle = turn * 2 * glm::pi<float>() / turns, rise = glm::radians(height);
        Vector3 direction(std::sin(angle) * std::cos(rise), std::sin(rise), std::cos(angle) * std::cos(rise));
        Vector3 color = glm::mix(horizon, zenith, std::pow(clamp01(direction.y / 0.55f), 0.85f));
        return BatchVertex{direction * radius, {}, toBytes({color.r, color.g, color.b, 1})};
    };
    for (size_t ring = 0; ring + 1 < std::size(heights); ++ring) {
        for (int turn = 0; turn < turns; ++turn)
            dome_.add({corner(heights[ring], turn), corner(heights[ring + 1], turn), corner(heights[ring + 1], turn + 1), corner(heights[ring], turn + 1)});
    }
    return dome_;
}

}
