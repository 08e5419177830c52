#include "engine/graphics/Renderer.h"

#include "engine/base/Clock.h"
#include "engine/graphics/FloorLight.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess {

namespace {
std::vector<Renderer*> liveRenderers;
uint64_t liveChanges = 1;
}

void Renderer::describe(Describe<Renderer>& renderer) {
    renderer.property("material", &Renderer::sharedMaterial, &Renderer::setMaterial);
}

const std::vector<Renderer*>& Renderer::live() { return liveRenderers; }
uint64_t Renderer::changes() { return liveChanges; }

void Renderer::enabled() {
    ++liveChanges;
    place_ = liveRenderers.size();
    liveRenderers.push_back(this);
}

void Renderer::disabled() {
    ++liveChanges;
    liveRenderers.back()->place_ = place_;
    liveRenderers[place_] = liveRenderers.back();
    liveRenderers.pop_back();
}

const Renderer* Renderer::takeUnseen() {
    const auto found =
        std::ranges::find_if(liveRenderers, [](const Renderer* one) { return !one->seenIn_ && !one->isTaken_; });
    if (found == liveRenderers.end()) return nullptr;
    (*found)->isTaken_ = true;
    return *found;
}

void Renderer::setMaterial(Asset<Material> material) {
    material_ = std::move(material);
    isOwn_ = false;
}

const Asset<Material>& Renderer::material() {
    if (!isOwn_) material_ = make<Material>(usedMaterial());
    isOwn_ = true;
    return material_;
}

const Material& Renderer::usedMaterial() const {
    static const Asset<Material> plain = make<Material>();
    return material_ ? *material_ : *plain;
}

// Figures that go from the sun into a house get darker step by step.
Vector3 Renderer::lightHere(const Bounds& bounds) const {
    bool isNew = !seenIn_;
    if (isNew || glm::distance(bounds.center, litAt_) > 0.2f) {
        litAt_ = bounds.center;
        wanted_ = lightOnFloor(litAt_);
    }
    light_ = isNew ? wanted_ : light_ + (wanted_ - light_) * clamp01(frameTime() * 7);
    return light_;
}

bool Renderer::isVisible() const { return seenIn_ && seenIn_ >= frameNumber(); }

void showAll(Object& object, bool shown) {
    for (const Ref<Renderer>& renderer : object.getAllBelow<Renderer>(true)) renderer->setEnabled(shown);
}

}
