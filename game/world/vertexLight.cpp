#include "game/world/vertexLight.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

const Vector3 towardsSun = glm::normalize(Vector3(0.2f, 0.5f, 0.2f));

// The light on a face: one colour for the whole face, or one for each corner of the cube's side.
class FaceLight {
public:
    FaceLight() = default;
    FaceLight(const CubeWorld& world, Cell inFront, Vector3 normal, int quality) : world_(&world) {
        if (quality > 0) shade_ = 1 + 0.1f * glm::dot(normal, towardsSun);
        int axis = 0;
        while (axis < 3 && std::abs(normal[axis]) < 0.999f) ++axis;
        isEven_ = quality <= 0 || axis == 3;
        if (isEven_) {
            Color32 light = sample(inFront);
            corners_[0][0] = quality > 0 ? sum(light, light, light) : light;
            return;
        }
        across_ = (axis + 1) % 3;
        along_ = (axis + 2) % 3;
        Cell u(0), v(0);
        u[across_] = v[along_] = 1;
        Color32 beside[2] = {sample(inFront - u), sample(inFront + u)},
                before[2] = {sample(inFront - v), sample(inFront + v)};
        for (int i : {0, 1}) {
            for (int k : {0, 1}) {
                const Color32 across = sample(inFront + u * (i * 2 - 1) + v * (k * 2 - 1));
                corners_[i][k] =
                    quality > 2 ? mean(sample(inFront), beside[i], before[k], across) : sum(beside[i], before[k], across);
            }
        }
    }

    // The light at a place relative to the middle of the cube.
    Color32 at(Vector3 place) const {
        if (isEven_) return corners_[0][0];
        float u = clamp01(place[across_] + 0.5f), v = clamp01(place[along_] + 0.5f);
        if ((u == 0 || u == 1) && (v == 0 || v == 1)) return corners_[int(u)][int(v)];
        return toBytes(lerp(lerp(toFloats(corners_[0][0]), toFloats(corners_[0][1]), v),
                            lerp(toFloats(corners_[1][0]), toFloats(corners_[1][1]), v), u));
    }

private:
    Color32 sample(Cell cell) const {
        if (!world_->IsInWorld(cell)) return {0, 0, 0, 255};
        float sun = std::min(float(world_->sunLight.get(cell.x, cell.y, cell.z)) * shade_, 255.f);
        auto channel = [&](const LightData& things) {
            return uint8_t(std::min(sun + float(things.get(cell.x, cell.y, cell.z)), 255.f));
        };
        return {channel(world_->lightR), channel(world_->lightG), channel(world_->lightB), 255};
    }

    // Slightly darker than the mean.
    static Color32 sum(Color32 a, Color32 b, Color32 c) {
        auto channel = [](int a, int b, int c) { return uint8_t((a + b + c) * 33 / 100); };
        return {channel(a.r, b.r, c.r), channel(a.g, b.g, c.g), channel(a.b, b.b, c.b), channel(a.a, b.a, c.a)};
    }

    // Faces that share a corner get the same colour there.
    static Color32 mean(Color32 a, Color32 b, Color32 c, Color32 d) {
        auto channel = [](int a, int b, int c, int d) { return uint8_t((a + b + c + d) / 4); };
        return {channel(a.r, b.r, c.r, d.r), channel(a.g, b.g, c.g, d.g), channel(a.b, b.b, c.b, d.b), 255};
    }

    const CubeWorld* world_ = nullptr;
    float shade_ = 1;
    bool isEven_ = true;
    int across_ = 0, along_ = 0;
    Color32 corners_[2][2];
};

}

void lightMesh(MeshArrays& mesh, const CubeWorld& world, Cell corner, int quality) {
    mesh.colors.assign(mesh.positions.size(), {0, 0, 0, 0});
    FaceLight light;
    Cell lastCell(-1);
    Vector3 lastNormal(0);
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* points = &mesh.triangles[i];
        Vector3 middle = (mesh.positions[points[0]] + mesh.positions[points[1]] + mesh.positions[points[2]]) / 3.f;
        Vector3 normal = mesh.normals[points[0]];
        Cell cell = Cell(middle + normal * 0.05f + 1.5f) - 1;    // the nearest cell, also for places just below 0
        if (cell != lastCell || normal != lastNormal) light = FaceLight(world, cell + corner, normal, quality);
        lastCell = cell;
        lastNormal = normal;
        for (int k = 0; k < 3; ++k) mesh.colors[points[k]] = light.at(mesh.positions[points[k]] - Vector3(cell));
    }
}

}
