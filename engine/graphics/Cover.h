#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/View.h"

#include <array>

namespace tess {

// A rectangle in a mesh of cubes that can't be seen through.
struct Wall {
    std::array<Vector3, 4> corners;
    int axis = 0;            // the axis that it is perpendicular to
    bool facesUp = false;    // towards higher values on that axis
    float area = 0;          // in square metres
};

// The large walls, floors and ceilings of a mesh of cubes.
std::vector<Wall> wallsOf(const Mesh& cubes);

// Knows what one view can't see because walls are in front of it. It keeps a small picture of the distances of the walls.
class Cover {
public:
    void begin(const View& view);
    void add(std::span<const Wall> walls, const Matrix4& place);
    bool hides(const Bounds& bounds) const;    // false when in doubt

private:
    static constexpr int width = 384, height = 216;
    using Row = std::array<float, width>;

    void add(const std::array<Vector4, 4>& corners);

    Matrix4 toClip_{1};
    Vector3 eye_{0};
    std::array<Row, height> nearness_{};    // 1 / distance of the nearest wall
    bool isEmpty_ = true;
};

}
