#include "engine/ui/UiCamera.h"

#include "engine/scene/World.h"

namespace tess {

void UiCamera::describe(Describe<UiCamera>&) {}

void UiCamera::created() {
    if (camera()) return;
    Camera& camera = object().add<Camera>();
    camera.isOrthographic = true;
    camera.orthographicSize = 1;
    camera.nearPlane = -10;
    camera.farPlane = 10;
    camera.order = 100;
    camera.layers = 1u << object().layer();
    camera.backdrop = Backdrop::picture;
}

std::vector<Ref<UiCamera>> UiCamera::all() { return world().all<UiCamera>(); }

std::vector<UiCamera*> UiCamera::fromFrontToBack() {
    std::vector<UiCamera*> cameras;
    for (const Ref<UiCamera>& camera : all()) {
        if (!camera->isLive() || !camera->camera() || !camera->camera()->isLive()) continue;
        auto behind = [&](UiCamera* other) { return other->camera()->order <= camera->camera()->order; };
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
        if (camera->shows(layer)) return camera;
    }
    return {};
}

Vector3 UiCamera::toWorld(Vector2 pixels) const {
    Ref<Camera> camera = this->camera();
    return camera ? camera->fromScreen({pixels, -transform().position().z}) : Vector3(0);
}

}
