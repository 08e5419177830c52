#include "engine/graphics/FloorLight.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Object.h"

#include <cmath>

namespace tess {

namespace {

constexpr float reach = 6;
constexpr float darkest = 0.5f;    // the least light, at which players can still tell friends from foes

// A visible mesh of cubes with its FloorLight.
struct Ground {
    Ref<MeshRenderer> shown;
    Bounds bounds;
    Matrix4 fromWorld{1};
    std::optional<FloorLight> light{};    // made when the first object stands there
};

std::vector<Ground>& grounds() {
    static std::vector<Ground> grounds;
    static uint64_t foundAt = 0;
    if (foundAt == Renderer::changes()) return grounds;
    foundAt = Renderer::changes();
    std::erase_if(grounds, [](const Ground& ground) { return !ground.shown || !ground.shown->isLive(); });
    for (Renderer* renderer : Renderer::live()) {
        auto* shown = dynamic_cast<MeshRenderer*>(renderer);
        if (!shown || !shown->showsCubes()) continue;
        if (std::any_of(grounds.begin(), grounds.end(), [&](const Ground& ground) { return ground.shown == *shown; }))
            continue;
        grounds.push_back({shown, shown->bounds(), shown->transform().inverseMatrix()});
    }
    return grounds;
}

}

uint64_t FloorLight::columnOf(Vector3 point) {
    return uint64_t(uint32_t(int(std::floor(point.x)))) << 32 | uint32_t(int(std::floor(point.z)));
}

// A triangle can cover a part of one square or many squares. It lights each square whose middle it covers.
FloorLight::FloorLight(const Mesh& cubes) {
    constexpr float hair = 0.01f;
    const MeshArrays& mesh = cubes.arrays();
    auto triangles = cubes.usedTriangles();
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const uint32_t* corner = &triangles[i];
        if (corner[0] >= mesh.colors.size() || mesh.normals.at(corner[0]).y < 0.99f) continue;
        Vector3 points[3], lights[3];
        for (int k = 0; k < 3; ++k) {
            const Color color = toFloats(mesh.colors[corner[k]]);
            points[k] = mesh.positions[corner[k]];
            lights[k] = {color.r, color.g, color.b};
        }
        const Vector3 low = glm::min(glm::min(points[0], points[1]), points[2]),
                      high = glm::max(glm::max(points[0], points[1]), points[2]);
        if (columns_.empty()) edge_ = glm::fract(low + hair) - hair;
        const Vector2 a(points[1].x - points[0].x, points[1].z - points[0].z),
            b(points[2].x - points[0].x, points[2].z - points[0].z);
        const float area = a.x * b.y - a.y * b.x;
        for (float x = low.x + 0.5f; x < high.x + hair; ++x) {
            for (float z = low.z + 0.5f; z < high.z + hair; ++z) {
                const Vector2 at(x - points[0].x, z - points[0].z);
                const float second = (at.x * b.y - at.y * b.x) / area, third = (a.x * at.y - a.y * at.x) / area;
                if (second < -hair || third < -hair || second + third > 1 + hair) continue;
                const Vector3 light = lights[0] * (1 - second - third) + lights[1] * second + lights[2] * third;
                columns_[columnOf(Vector3(x, 0, z) - edge_)].push_back({low.y, light});
            }
        }
    }
}

std::optional<Vector3> FloorLight::below(Vector3 point) const {
    auto column = columns_.find(columnOf(point - edge_));
    if (column == columns_.end()) return {};
    const Floor* nearest = nullptr;
    for (const Floor& floor : column->second) {
        float depth = point.y - floor.height;
        if (depth > 0 && depth < reach && (!nearest || floor.height > nearest->height)) nearest = &floor;
    }
    return nearest ? std::optional(nearest->light) : std::nullopt;
}

Vector3 lightOnFloor(Vector3 place) {
    for (Ground& ground : grounds()) {
        Vector3 distance = glm::abs(place - ground.bounds.center) - ground.bounds.size * 0.5f;
        if (distance.x > 0 || distance.z > 0 || distance.y > reach || !ground.shown || !ground.shown->mesh) continue;
        if (!ground.light) ground.light.emplace(*ground.shown->mesh);
        if (auto light = ground.light->below(Vector3(ground.fromWorld * Vector4(place, 1))))
            return glm::clamp(*light * 1.1f, darkest, 1.f);
    }
    return Vector3(1);
}

}
