#include "tools/builder/map/sunShadows.h"

#include <algorithm>
#include <cmath>

namespace tess::builder {

namespace {

constexpr float depth = 0.46f;     // what a shadow takes of full sun
constexpr float lowestSun = 60;    // degrees
constexpr int leaves = 65, darkLeaves = 68;

// The direction to the sun as Sky draws it.
Vector3 towardsSun(float hour) {
    const bool isDay = hour > 5.5f && hour < 18.5f;
    const float way = isDay ? (hour - 5.5f) / 13 : repeat(hour - 18.5f, 24) / 11;
    const float height = glm::radians(std::max(8 + std::sin(way * glm::pi<float>()) * 48, lowestSun));
    const float turn = glm::radians(45 - (way - 0.5f) * 60);
    return {std::sin(turn) * std::cos(height), std::sin(height), std::cos(turn) * std::cos(height)};
}

float hourOf(const MapPlan& plan) {
    for (const MapPlan::Thing& thing : plan.things) {
        const pugi::xml_node node = thing.element.node(), air = node.child("Environment");
        if (air && node.attribute("active").as_bool(true)) return air.attribute("hour").as_float(12);
    }
    return 12;
}

}

SunShadows::SunShadows(const MapPlan& plan)
    : world_(plan.world),
      opaque_(world_.sizeX, world_.sizeY, world_.sizeZ),
      whole_(opaque_),
      way_(towardsSun(hourOf(plan))) {
    whole_ = CubeSets(world_).whole;
    for (int y = 0; y < world_.sizeY; ++y) {
        for (int z = 0; z < world_.sizeZ; ++z) {
            for (int x = 0; x < world_.sizeX; ++x) {
                const int type = plan.typeAt({x, y, z});
                if ((*world_.kinds)[type].drawType == CubeDrawTypes::solid || type == leaves || type == darkLeaves)
                    opaque_.add({x, y, z});
            }
        }
    }
}

bool SunShadows::reachesSun(Vector3 place) const {
    Cell cell(glm::floor(place));
    const Vector3 across = 1.f / way_;    // the sun is always in the north-east, so all steps go up
    Vector3 next = (Vector3(cell) + 1.f - place) * across;
    while (true) {
        const int axis = next.x < next.y ? (next.x < next.z ? 0 : 2) : (next.y < next.z ? 1 : 2);
        ++cell[axis];
        next[axis] += across[axis];
        if (!world_.IsInWorld(cell)) return true;
        if (opaque_.has(cell)) return false;
    }
}

float SunShadows::sunAt(Vector3 place, Vector3 normal) const {
    Vector3 u(0), v(0);
    int axis = 0;
    while (axis < 2 && std::abs(normal[axis]) < 0.7f) ++axis;
    u[(axis + 1) % 3] = v[(axis + 2) % 3] = 0.3f;
    int free = 0, lit = 0;
    for (Vector3 aside : {u + v, u - v, v - u, -u - v}) {
        const Vector3 from = place + normal * 0.06f + aside;
        const Cell cell(glm::floor(from));
        if (!world_.IsInWorld(cell) || whole_.has(cell)) continue;
        ++free;
        lit += reachesSun(from);
    }
    return free ? std::round(float(lit) / float(free) * 2) / 2 : 1;    // fewer shades, so that more faces can be joined
}

void SunShadows::fall(MeshArrays& mesh, Cell corner) const {
    std::vector<bool> isDone(mesh.positions.size());
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* points = &mesh.triangles[i];
        const Vector3 normal = mesh.normals[points[0]];
        if (glm::dot(normal, way_) <= 0.05f) continue;    // it turns its back on the sun, which the side's brightness tells
        const Vector3 middle = (mesh.positions[points[0]] + mesh.positions[points[1]] + mesh.positions[points[2]]) / 3.f;
        const Cell inFront = Cell(middle + normal * 0.05f + 1.5f) - 1 + corner;
        if (!world_.IsInWorld(inFront)) continue;
        const float sun = float(world_.sunLight.get(inFront.x, inFront.y, inFront.z)) / 240;
        if (sun <= 0) continue;
        for (int k = 0; k < 3; ++k) {
            if (isDone[points[k]]) continue;
            isDone[points[k]] = true;
            const float shade = 1 - sunAt(mesh.positions[points[k]] + Vector3(corner) + 0.5f, normal);
            if (shade <= 0) continue;
            Color32& color = mesh.colors[points[k]];
            auto darken = [&](uint8_t& channel, const LightData& things) {
                const float lamp = float(things.get(inFront.x, inFront.y, inFront.z)) / 240;
                channel = uint8_t(std::lround(float(channel) * (1 - depth * shade * sun * sun / (sun + lamp))));
            };
            darken(color.r, world_.lightR);
            darken(color.g, world_.lightG);
            darken(color.b, world_.lightB);
        }
    }
}

}
