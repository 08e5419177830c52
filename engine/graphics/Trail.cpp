#include "engine/graphics/Trail.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/ribbon.h"

namespace tess {

void Trail::describe(Describe<Trail>& trail) {
    trail.field("seconds", &Trail::seconds)
        .field("emits", &Trail::emits)
        .field("width", &Trail::width)
        .field("colors", &Trail::colors)
        .field("glows", &Trail::glows);
}

void Trail::enabled() {
    Renderer::enabled();
    clear();
}

void Trail::lateUpdate() {
    constexpr float step = 0.05f;    // metres between two stored places
    while (!places_.empty() && gameTime() - places_.back().since > seconds) places_.pop_back();
    if (!emits) return;
    const Vector3 position = transform().position();
    // The newest place moves with the object until it is `step` away from the one before.
    if (places_.size() > 1 && glm::distance(places_[1].position, position) < step)
        places_.front() = {position, gameTime()};
    else
        places_.push_front({position, gameTime()});
}

Bounds Trail::bounds() const {
    if (places_.empty()) return {transform().position(), zero};
    Vector3 low = places_[0].position, high = low;
    for (const Place& place : places_) {
        low = glm::min(low, place.position);
        high = glm::max(high, place.position);
    }
    Bounds bounds = Bounds::between(low, high);
    bounds.size += std::max(width.x, width.y);
    return bounds;
}

void Trail::collect(DrawList& list) const {
    std::vector<RibbonPoint> ribbon;
    for (const Place& place : places_) {
        float t = clamp01((gameTime() - place.since) / seconds);
        ribbon.push_back({place.position, lerp(width.x, width.y, t), colorAt(colors, t)});
    }
    batch_.clear();
    batch_.use(nullptr, glows ? Blend::add : Blend::over);
    addRibbon(batch_, list.view, ribbon);
    list.add(batch_, Matrix4(1), 0, sharedMaterial().get());
}

}
