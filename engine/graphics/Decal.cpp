/*
 * Shows one frame of a picture sheet as a flat rectangle in the object's own plane. Being enabled
 * starts the countdown, update() lowers it by the frame time and destroys the whole object when it
 * runs out, and collect() fades the colour by what is left. With a lifetime of 0 or less the decal
 * stays and doesn't fade.
 */
#include "engine/graphics/Decal.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"

namespace tess {

void Decal::describe(Describe<Decal>& decal) {
    decal.field("size", &Decal::size)
        .field("columns", &Decal::columns)
        .field("rows", &Decal::rows)
        .field("frame", &Decal::frame)
        .field("lifetime", &Decal::lifetime)
        .field("fadeTime", &Decal::fadeTime);
}

void Decal::enabled() {
    Renderer::enabled();
    left_ = lifetime;
}

void Decal::update() {
    if (lifetime <= 0) return;
    left_ -= frameTime();
    if (left_ <= 0) destroy(object());
}

Bounds Decal::bounds() const { return transformed({zero, Vector3(size, 0.01f)}, transform().matrix()); }

void Decal::collect(DrawList& list) const {
    Color color;
    // With a fadeTime of 2, alpha is 0.5 when 1 is left.
    if (lifetime > 0 && fadeTime > 0) color.a = clamp01(left_ / fadeTime);
    Vector2 part = 1.0f / Vector2(std::max(columns, 1), std::max(rows, 1));
    // Frames count from the upper left while v grows upwards: with 4 columns and 2 rows, frame 5
    // is the second of the lower row and begins at 0.25, 0.
    Vector2 corner(static_cast<float>(frame % std::max(columns, 1)) * part.x,
                   1 - static_cast<float>(frame / std::max(columns, 1) + 1) * part.y);
    batch_.clear();
    batch_.add({-size.x / 2, -size.y / 2, size.x, size.y}, {corner.x, corner.y, part.x, part.y}, toBytes(color));

    // Puts the picture a little in front of its surface, as seen from the camera.
    Matrix4 place = transform().matrix();
    Vector3 center(place[3]);
    // The gap grows with the distance, because depth values get coarser far away: at 10 metres it
    // is 4.2 centimetres.
    place[3] += Vector4((list.view.position - center) * 0.004f + normalized(list.view.position - center) * 0.002f, 0);
    list.add(batch_, place, 0, &usedMaterial());
}

}
