#pragma once

#include "engine/navigation/NavigationMap.h"

namespace tess {

class Object;

// The size of the figures that will walk on the map.
struct WalkerSize {
    float radius = 0.2f;
    float height = 1.8f;
    float stepHeight = 0.55f;
    float steepest = 60;    // degrees
};

// The triangles and links that a navigation map is made of.
struct GroundPlan {
    std::vector<Vector3> triangles;    // three corners each, as their front side shows them
    struct Link {
        Vector3 from, to;
    };
    std::vector<Link> links;    // ways both ways that the ground doesn't show
};

// Collects the solid colliders on some layers and the links below these objects, whether their scene runs or not.
GroundPlan groundOf(std::span<Object* const> objects, uint32_t layers);

// Takes seconds for a large world; uses all cores.
Asset<NavigationMap> bake(const GroundPlan& ground, const WalkerSize& size = {});

}
