#include "engine/ui/UiCamera.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"

namespace tess {

void UiCamera::describe(Describe<UiCamera>&) {}

UiCamera::UiCamera() {
    isOrthographic = true;
    orthographicSize = 1;
    nearPlane = -10;
    farPlane = 10;
    order = 100;
    layers = 0;
    backdrop = Backdrop::picture;
}

void UiCamera::created() {
    if (!layers) layers = 1u << object().layer();
}

void UiCamera::collect(DrawList& list) const {
    Camera::collect(list);
    for (const Panel* panel : Panel::fromBackToFront()) {
        if (showsLayer(panel->object().layer())) panel->collect(list);
    }
}

std::vector<Ref<UiCamera>> UiCamera::all() { return world().all<UiCamera>(); }

std::vector<UiCamera*> UiCamera::fromFrontToBack() {
    std::vector<UiCamera*> cameras;
    for (const Ref<UiCamera>& camera : all()) {
        if (!camera->isLive()) continue;
        auto behind = [&](UiCamera* other) { return other->order <= camera->order; };
        cameras.insert(std::find_if(cameras.begin(), cameras.end(), behind), camera.get());
    }
    return cameras;
}

Ref<UiCamera> UiCamera::current() {
    auto cameras = fromFrontToBack();
    return cameras.empty() ? Ref<UiCamera>() : Ref<UiCamera>(cameras.front());
}

Ref<UiCamera> UiCamera::forLayer(int layer) {
    for (UiCamera* camera : fromFrontToBack()) {
        if (camera->showsLayer(layer)) return camera;
    }
    return {};
}

Vector3 UiCamera::toWorld(Vector2 pixels) const { return fromScreen({pixels, -transform().position().z}); }

}
