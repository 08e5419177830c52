#pragma once

#include "engine/base/Ref.h"
#include "engine/base/maths.h"

#include <limits>
#include <optional>
#include <span>
#include <vector>

namespace tess {

class Collider;

using LayerMask = uint32_t;    // bit n stands for layer n
constexpr LayerMask layerBit(int layer) { return 1u << layer; }
inline constexpr LayerMask allLayers = ~0u;
inline constexpr int zoneLayer = 2;    // trigger volumes here raise contacts and are no target of queries

struct RayHit {
    Ref<Collider> collider;
    Vector3 point{0};
    Vector3 normal{0};    // of the surface, on the side that the ray came from
    float distance = 0;
};

namespace physics {

// Makes a fixed step: forces move the bodies, then components hear of their contacts. The frame loop runs the fixed handlers
// before it.
void step();
// Behind the steps of a frame, with the part of a step that has passed since the last one: shows bodies on their way, so
// that they move smoothly at any frame rate.
void showBetween(float part);
void setGravity(Vector3 acceleration);    // of bodies; -9.81 upwards at first

// Queries see trigger volumes and character controllers, at the poses that are set when they are asked. They never see
// disabled colliders, inactive objects and colliders that are for contacts only.

inline constexpr float unlimited = std::numeric_limits<float>::infinity();

// The nearest hit. A ray that starts inside a collider passes it.
std::optional<RayHit> raycast(Vector3 from, Vector3 direction, float length = unlimited,
                              LayerMask layers = allLayers & ~layerBit(zoneLayer));
// Every surface once that the ray goes into, the nearest first.
std::vector<RayHit> raycastAll(Vector3 from, Vector3 direction, float length = unlimited,
                               LayerMask layers = allLayers & ~layerBit(zoneLayer));
// The nearest of them, as many as there is room for; returns their number.
size_t raycastAll(std::span<RayHit> hits, Vector3 from, Vector3 direction, float length = unlimited,
                  LayerMask layers = allLayers & ~layerBit(zoneLayer));

// Returns each collider once, in any order. Radius 0 finds those that contain the point.
std::vector<Ref<Collider>> overlapSphere(Vector3 center, float radius, LayerMask layers = allLayers);
bool anyInSphere(Vector3 center, float radius, LayerMask layers = allLayers);
bool anyInCapsule(Vector3 a, Vector3 b, float radius, LayerMask layers = allLayers);    // a and b: centres of its ends

}

}
