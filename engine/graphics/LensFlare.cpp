#include "engine/graphics/LensFlare.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Spot.h"
#include "engine/graphics/ribbon.h"

namespace tess {

void LensFlare::describe(Describe<LensFlare>& flare) {
    flare.field("brightness", &LensFlare::brightness).field("color", &LensFlare::color);
}

Bounds LensFlare::bounds() const { return {transform().position(), Vector3(1)}; }

void LensFlare::collect(DrawList& list) const {
    if (brightness <= 0) return;
    const Facing facing(list.view);
    // Puts the glare in front of the lamp that contains the light.
    const Vector3 center = moveTowards(transform().position(), list.view.position, 0.5f);
    const float unit = list.view.depthOf(center) * std::min(std::sqrt(brightness), 2.0f) * 0.5f;
    batch_.clear();
    batch_.use(softGlow(), Blend::add);
    auto add = [&](Vector2 size, float turn, float alpha) {
        float angle = glm::radians(turn);
        Vector3 across = (facing.right * std::cos(angle) + facing.up * std::sin(angle)) * (size.x * unit);
        Vector3 along = (facing.up * std::cos(angle) - facing.right * std::sin(angle)) * (size.y * unit);
        Color32 light = toBytes({color.r, color.g, color.b, color.a * alpha * std::min(brightness, 1.0f)});
        batch_.add({BatchVertex{center - across - along, {0, 0}, light},
                    {center - across + along, {0, 1}, light},
                    {center + across + along, {1, 1}, light},
                    {center + across - along, {1, 0}, light}});
    };
    add({0.5f, 0.5f}, 0, 0.6f);
    add({0.12f, 0.12f}, 0, 1);
    add({0.9f, 0.02f}, 0, 0.7f);
    for (float turn : {35.0f, 95.0f, 150.0f}) add({0.35f, 0.012f}, turn, 0.5f);
    list.add(batch_, Matrix4(1));
}

}
