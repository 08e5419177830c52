#pragma once

#include "engine/graphics/Model.h"

namespace tess {

Bounds boundsOf(const ModelBox& box);

// Turns boxes into triangles: the sides with their pixels, without hidden ones, and darker where boxes meet.
class ModelFaces {
public:
    enum class Detail : uint8_t { full, coarse };    // `coarse`: a few large pixels instead of many small ones
    ModelFaces(const List<Paint>& paints, MeshArrays& arrays, Detail detail = Detail::full)
        : paints_(paints), arrays_(arrays), detail_(detail) {}
    void add(const List<ModelBox>& boxes, uint8_t bone, bool standsOnGround);

private:
    struct Side;
    static const Side sides[6];
    void add(const ModelBox& box, const Side& side);
    uint8_t tileOf(const std::string& paint) const;
    uint8_t tileOf(char letter, uint8_t own) const;
    uint8_t lightAt(Vector3 point, Vector3 normal) const;
    bool isHidden(const Vector3 (&corners)[4], const ModelBox& box) const;

    const List<Paint>& paints_;
    MeshArrays& arrays_;
    Detail detail_;
    const List<ModelBox>* boxes_ = nullptr;
    uint8_t bone_ = 0;
    bool standsOnGround_ = false;
};

}
