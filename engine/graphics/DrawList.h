#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/View.h"

namespace tess {

class Cover;
class Material;

// The items that one camera draws in this frame. The list works without a display, too.
class DrawList {
public:
    explicit DrawList(const View& view, int pixelsHigh = 720) : view(view), pixelsHigh_(float(pixelsHigh)) {}
    const View view;

    // Items with a higher order are drawn over those with a lower one.
    void add(const Mesh& mesh, const Material& material, const Matrix4& place, int order = 0);
    // Draws a mesh whose vertices follow bones. Each matrix leads from the mesh's rest pose to the world.
    void add(const Mesh& mesh, const Material& material, std::span<const Matrix4> bones, int order = 0);
    // If `material` is given, its shader, texture and colours apply to the whole batch.
    void add(const Batch& batch, const Matrix4& place, int order = 0, const Material* material = nullptr);

    // Adds all live renderers on these layers that the view sees. Those on the still layers never change.
    void collect(uint32_t layers, uint32_t stillLayers = 0);
    void remove(bool still);    // removes the still items, or all others
    // Whether something there may be seen, past the walls that were collected. Call it before another list collects its own.
    bool shows(const Bounds& bounds) const;
    void sort();    // puts solid items first, from front to back, then transparent ones from back to front

    struct Item {
        const Mesh* mesh = nullptr;
        const Batch* batch = nullptr;
        const Material* material = nullptr;
        Matrix4 place{1};
        uint32_t firstBone = 0, boneCount = 0;
        int order = 0;
        Bounds bounds{};     // the bounds of the item's renderer
        float depth = 0;     // distance of the nearest point of the bounds, in metres
        Vector3 light{1};    // the light that arrives at the object
        bool isSolid = true;
        bool isStill = false;    // solid, and its object never changes
        uint32_t number = 0;     // counts the items in the order of their arrival
    };
    const std::vector<Item>& items() const { return items_; }
    const Matrix4* bones(const Item& item) const { return &bones_[item.firstBone]; }

private:
    std::vector<Item> items_;
    std::vector<Matrix4> bones_;
    const Cover* cover_ = nullptr;    // shared by all lists
    void add(Item item);
    const Mesh& asSeen(const Mesh& mesh) const { return isFar_ ? mesh.fromAfar() : mesh; }
    Bounds bounds_;       // the bounds of the renderer that is adding items
    float pixelsHigh_;    // of the picture
    float depth_ = 0;
    bool isFar_ = false, isStill_ = false;
    Vector3 light_{1};
};

inline bool isSolid(Shader shader) {
    return shader == Shader::solid || shader == Shader::cutout || shader == Shader::panes || shader == Shader::flat;
}

}
