#include "engine/graphics/DrawList.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Cover.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <tuple>

namespace tess {

namespace {

// Details of a model are too small to see where a metre takes fewer pixels than this. A scope moves that place away.
constexpr float fewestPixels = 22;

// In metres.
float heightOfPicture(const View& view, float depth) {
    const Vector3 upwards(view.toClip[0][1], view.toClip[1][1], view.toClip[2][1]);
    return 2 * depth / glm::length(upwards);
}

}

void DrawList::add(Item item) {
    item.bounds = bounds_;
    item.depth = depth_;
    item.light = light_;
    item.number = uint32_t(items_.size());
    item.isSolid = item.mesh && isSolid(item.material->shader);
    item.isStill = isStill_ && item.isSolid && item.material->flow == Vector2(0);
    items_.push_back(item);
    if (!item.mesh || item.material->shader != Shader::panes) return;
    ++item.number;
    item.isSolid = item.isStill = false;    // the second item draws the panes only
    items_.push_back(item);
}

void DrawList::add(const Mesh& mesh, const Material& material, const Matrix4& place, int order) {
    add({.mesh = &asSeen(mesh), .material = &material, .place = place, .order = order});
}

void DrawList::add(const Mesh& mesh, const Material& material, std::span<const Matrix4> bones, int order) {
    uint32_t first = uint32_t(bones_.size());
    bones_.insert(bones_.end(), bones.begin(), bones.end());
    add({.mesh = &asSeen(mesh),
         .material = &material,
         .firstBone = first,
         .boneCount = uint32_t(bones.size()),
         .order = order});
}

void DrawList::add(const Batch& batch, const Matrix4& place, int order, const Material* material) {
    if (!batch.isEmpty()) add({.batch = &batch, .material = material, .place = place, .order = order});
}

void DrawList::collect(uint32_t layers, uint32_t stillLayers) {
    static Cover cover;
    cover_ = &cover;
    cover.begin(view);
    std::vector<std::pair<const Renderer*, Bounds>> seen;
    for (const Renderer* renderer : Renderer::live()) {
        if (!(layers >> renderer->object().layer() & 1)) continue;
        guarded(*renderer, "drawing", [&] {
            const Bounds bounds = renderer->bounds();
            if (!view.sees(bounds)) return;
            seen.emplace_back(renderer, bounds);
            if (!view.isOrthographic) renderer->cover(cover);
        });
    }
    for (const auto& [renderer, bounds] : seen) {
        if (cover.hides(bounds)) {
            // When the object appears again, it has the light of its new place at once.
            if (renderer->seenIn_ <= frameNumber()) renderer->seenIn_ = 0;
            continue;
        }
        guarded(*renderer, "drawing", [&] {
            bounds_ = bounds;
            light_ = renderer->lightHere(bounds_);
            renderer->seenIn_ = frameNumber() + 1;
            depth_ = view.depthOf(bounds_.center) - glm::dot(glm::abs(view.forward), bounds_.size) / 2;
            isFar_ = !view.isOrthographic && pixelsHigh_ < fewestPixels * heightOfPicture(view, depth_);
            isStill_ = stillLayers >> renderer->object().layer() & 1;
            renderer->collect(*this);
        });
    }
    bounds_ = {};
    depth_ = 0;
    isFar_ = isStill_ = false;
    light_ = Vector3(1);
}

void DrawList::remove(bool still) {
    std::erase_if(items_, [still](const Item& item) { return item.isStill == still; });
}

bool DrawList::shows(const Bounds& bounds) const { return view.sees(bounds) && !(cover_ && cover_->hides(bounds)); }

void DrawList::sort() {
    // Solid items at about the same depth are grouped by texture and mesh, which the graphics card then changes less often.
    auto before = [](const Item& a, const Item& b) {
        if (a.order != b.order) return a.order < b.order;
        if (a.isSolid != b.isSolid) return a.isSolid;
        if (!a.isSolid) return a.depth != b.depth ? a.depth > b.depth : a.number < b.number;
        auto key = [](const Item& item) {
            return std::tuple(int(std::max(item.depth, 0.f) / 8), item.boneCount > 0, item.material->texture.key(),
                              item.mesh, item.number);
        };
        return key(a) < key(b);
    };
    std::sort(items_.begin(), items_.end(), before);
}

}
