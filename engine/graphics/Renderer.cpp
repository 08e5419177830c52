#include "engine/graphics/Renderer.h"

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"

namespace tess {

namespace {
std::vector<Renderer*> liveRenderers;
}

void Renderer::describe(Describe<Renderer>& renderer) {
    renderer.property("material", &Renderer::sharedMaterial, &Renderer::setMaterial);
}

const std::vector<Renderer*>& Renderer::live() { return liveRenderers; }

void Renderer::enabled() {
    place_ = liveRenderers.size();
    liveRenderers.push_back(this);
}

void Renderer::disabled() {
    liveRenderers.back()->place_ = place_;
    liveRenderers[place_] = liveRenderers.back();
    liveRenderers.pop_back();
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

bool Renderer::isVisible() const { return seenIn_ && seenIn_ >= frameNumber(); }

void showAll(Object& object, bool shown) {
    for (const Ref<Renderer>& renderer : object.getAllBelow<Renderer>(true)) renderer->setEnabled(shown);
}

}
