#include "game/mapobjects/sceneLife.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"

#include <cmath>

namespace tess {

void TorchLightScript::describe(Describe<TorchLightScript>& torch) {
    torch.field("i0", &TorchLightScript::i0)
        .field("a1", &TorchLightScript::a1)
        .field("f1", &TorchLightScript::f1)
        .field("a2", &TorchLightScript::a2)
        .field("f2", &TorchLightScript::f2);
}

void TorchLightScript::update() {
    if (const Ref<Light> light = get<Light>())
        light->intensity = i0 + a1 * std::sin(f1 * gameTime()) + a2 * std::sin(f2 * gameTime());
}

void MoveTexture::describe(Describe<MoveTexture>& flow) { flow.field("offsetSpeed", &MoveTexture::offsetSpeed); }

void MoveTexture::start() {
    if (const Ref<Renderer> renderer = get<Renderer>()) mat = renderer->material();
    tex = get<Image>();
}

void MoveTexture::update() {
    const auto moved = [&](Vector2 from, float time) {
        from += offsetSpeed * time;
        return Vector2(repeat(from.x, 1), repeat(from.y, 1));
    };
    if (mat) {
        mat->offset = moved(mat->offset, frameTime());
    } else if (tex) {
        const Rect uv = tex->uv();
        const Vector2 corner =
            moved({uv.x, uv.y}, frameTime() > 0 ? frameTime() : 1);    // pictures flow on while the game stands still
        tex->setUv({corner.x, corner.y, 1, 1});
    }
}

void ScrollTexture::describe(Describe<ScrollTexture>&) {}

void RotationPerFrame::describe(Describe<RotationPerFrame>& turning) {
    turning.field("rotPerFrame", &RotationPerFrame::rotPerFrame);
}

void RotationPerFrame::update() { transform().turn(rotPerFrame); }

void BillboardScript::describe(Describe<BillboardScript>&) {}

void BillboardScript::start() {
    if (object().layer() == GameLayer::Editor) setEnabled(false);
}

void BillboardScript::update() {
    if (const Ref<Camera> camera = Camera::main()) transform().lookAt(camera->transform().position());
}

void PointTextScript::describe(Describe<PointTextScript>& text) {
    text.field("flyUp", &PointTextScript::flyUp).method("SetText", &PointTextScript::SetText);
}

void PointTextScript::SetText(const Value& text) {
    constexpr size_t placeOfText = 4;
    const auto parts = text.as<std::vector<Value>>({});
    get<TextMesh>()->text = (parts.size() > placeOfText ? parts[placeOfText] : text).toText();
}

void PointTextScript::lateUpdate() {
    const Ref<Camera> camera = Camera::main();
    if (!camera) return;
    if (flyUp) transform().setPosition(transform().position() + up * frameTime());
    const Vector3 place = transform().position();
    transform().lookAt(place * 2.f - camera->transform().position());
}

void DontDestroy::describe(Describe<DontDestroy>&) {}
void DontDestroy::created() { world().keep(object()); }

void TestDontDestroyOnLoad::describe(Describe<TestDontDestroyOnLoad>&) {}

void DontDestroyScript::describe(Describe<DontDestroyScript>&) {}
void DontDestroyScript::start() { world().keep(object()); }

}
