#pragma once

#include "engine/graphics/Model.h"

#include <array>

namespace tess {

Bounds boundsOf(const ModelBox& box);

// Turns boxes into triangles: the sides with their pixels, without hidden ones, and darker where boxes meet.
class ModelFaces {
public:
    enum class Detail : uint8_t { full, coarse };    // `coarse`: a few large pixels instead of many small ones
    ModelFaces(const List<Paint>& paints, MeshArrays& arrays, Detail detail = Detail::full)
        : paints_(paints), arrays_(arrays), detail_(detail) {}
    void add(const List<ModelBox>& boxes, uint8_t bone, bool standsOnGround);

    // A box in the model. Its own places count from its middle.
    struct Pose {
        explicit Pose(const ModelBox& box);
        Vector3 out(Vector3 place) const { return at + turn * (place + Vector3(0, half.y, 0)); }
        Vector3 in(Vector3 point) const { return (point - at) * turn - Vector3(0, half.y, 0); }
        glm::mat3 turn;
        Vector3 at, half;
    };

private:
    struct Side;
    static const Side sides[6];
    // From each point, light is looked for on these ways: two rings around the normal.
    static constexpr float reach = 0.45f, heights[] = {0.35f, 0.75f};
    static constexpr int turns = 8;
    using Ways = std::array<Vector3, 2 * turns>;
    static Ways waysFrom(Vector3 normal);

    void add(const ModelBox& box, const Pose& pose, const Side& side);
    uint8_t tileOf(const std::string& paint) const;
    uint8_t tileOf(char letter, uint8_t own) const;
    uint8_t lightAt(Vector3 point, const Ways& ways) const;
    bool isHidden(const Vector3 (&corners)[4], const Pose& box) const;

    const List<Paint>& paints_;
    MeshArrays& arrays_;
    Detail detail_;
    std::vector<Pose> poses_;
    uint8_t bone_ = 0;
    bool standsOnGround_ = false;
};

}
