/*
 * Draws a soft dark spot on the ground under an object. collect() keeps the finished batch and
 * calls cast() again only once the object has moved more than a centimetre, so a new radius or
 * strength shows at the next cast. cast() asks the shared probe for the ground under each quarter,
 * then places, widens and fades that quarter by the height found.
 */
#include "engine/graphics/BlobShadow.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Spot.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/Object.h"

#include <array>

namespace tess {

namespace {

BlobShadow::Probe probe;

Asset<Texture> softSpot() {
    static const Asset<Spot> spot = [] {
        auto made = make<Spot>();
        made->setPixels(32);
        made->colors = {{0, 0, 0, 1}, {0, 0, 0, 0.75f}, {0, 0, 0, 0}};
        return made;
    }();
    return spot;
}

}

void BlobShadow::describe(Describe<BlobShadow>& shadow) {
    shadow.field("radius", &BlobShadow::radius)
        .field("strength", &BlobShadow::strength)
        .field("ground", &BlobShadow::ground);
}

void BlobShadow::setProbe(Probe found) { probe = std::move(found); }

Bounds BlobShadow::bounds() const {
    return {transform().position() - Vector3(0, depth / 2, 0), {radius * 3, depth, radius * 3}};
}

void BlobShadow::collect(DrawList& list) const {
    if (qualityLevel() == 0) return;
    Vector3 place = transform().position();
    if (!castFrom_ || glm::distance(*castFrom_, place) > 0.01f) {
        castFrom_ = place;
        cast();
    }
    // The vertices are already in world space, so the matrix is the identity.
    list.add(batch_, Matrix4(1));
}

// The shadow has four quarters, each on its own ground, so that it can lie on the edge of a step.
void BlobShadow::cast() const {
    constexpr float above = 0.3f;
    Vector3 feet = *castFrom_;
    batch_.clear();
    batch_.use(softSpot());
    for (Vector2 side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
        Vector3 middle = feet + Vector3(side.x, 0, side.y) * radius * 0.4f;
        // The probe starts 0.3 above the feet, so it also finds ground slightly higher than they
        // are. Without a probe or layers, the result stands for a floor at the feet.
        std::optional<float> below = probe && ground ? probe(middle + up * above, depth, ground) : above;
        if (!below) continue;
        // Ground 1.3 below the probe's start is 1 below the feet: the quarter gets 1.3 times as
        // wide and keeps about 73% of its strength.
        float height = std::max(*below - above, 0.f), wide = radius * (1 + height * 0.3f);
        Color32 color = toBytes({1, 1, 1, strength * clamp01(1 - height / (depth - above))});
        std::array<BatchVertex, 4> corners;
        for (size_t i = 0; i < 4; ++i) {
            // Corner 0 is at the feet in each quarter and the others go outwards, so the four meet
            // at the centre of the picture.
            Vector2 part = Vector2(i == 2 || i == 3, i == 1 || i == 2) * side;
            corners[i] = {{feet.x + part.x * wide, feet.y + above - *below + 0.02f, feet.z + part.y * wide},
                          part * 0.5f + 0.5f,
                          color};
        }
        batch_.add(corners);
    }
}

}
