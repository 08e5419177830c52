#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/View.h"

namespace tess {

class Material;

// What one camera draws in this frame. It is made without a display, too.
class DrawList {
public:
    explicit DrawList(const View& view) : view(view) {}
    const View view;

    // Everything with a higher order is drawn over what has a lower one.
    void add(const Mesh& mesh, const Material& material, const Matrix4& place, int order = 0);
    // The vertices follow bones; each matrix leads from the mesh as it was made to the world.
    void add(const Mesh& mesh, const Material& material, std::span<const Matrix4> bones, int order = 0);
    // The material, where given, lends its shader, texture and colours to the whole batch.
    void add(const Batch& batch, const Matrix4& place, int order = 0, const Material* material = nullptr);

    // Asks the live renderers on these layers that the view sees.
    void collect(uint32_t layers);
    void sort();    // as it is drawn: solid things from front to back, then what lets light through from back to front

    struct Item {
        const Mesh* mesh = nullptr;
        const Batch* batch = nullptr;
        const Material* material = nullptr;
        Matrix4 place{1};
        uint32_t firstBone = 0, boneCount = 0;
        int order = 0;
        Bounds bounds{};     // of what its renderer shows
        float depth = 0;     // of their nearest point, in metres
        Vector3 light{1};    // that arrives where it stands
        bool isSolid = true;
        uint32_t number = 0;    // in the order in which they came
    };
    const std::vector<Item>& items() const { return items_; }
    const Matrix4* bones(const Item& item) const { return &bones_[item.firstBone]; }

private:
    std::vector<Item> items_;
    std::vector<Matrix4> bones_;
    void add(Item item);
    const Mesh& asSeen(const Mesh& mesh) const { return isFar_ ? mesh.fromAfar() : mesh; }
    Bounds bounds_;    // of the renderer that is asked
    float depth_ = 0;
    bool isFar_ = false;
    Vector3 light_{1};
};

inline bool isSolid(Shader shader) {
    return shader == Shader::solid || shader == Shader::cutout || shader == Shader::panes || shader == Shader::flat;
}

}
