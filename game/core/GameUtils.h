#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"

#include <optional>
#include <string>
#include <string_view>

namespace tess {

class GameUtils {
public:
    // These change the layers of inactive objects, too.
    static void ChangeLayersRecursively(Object& object, std::string_view layer) { SetLayersRecursively(object, layer); }
    static void SetLayersRecursively(Object& object, std::string_view layer);
    static void SetLayersRecursively(Object& object, int layer) { object.setLayerOfAll(layer); }
    static void SetChildLayersRecursively(Object& object, std::string_view layer);    // keeps the object's own layer
    static void ChangeLayersRecursively(Object& object, std::string_view from, std::string_view to);

    // Searches depth first and begins with the object itself. The result is empty when no part is on the layer.
    static Ref<Object> FindLayerRecursively(Object& object, int layer) { return object.findBelowOnLayer(layer); }
    static Ref<Object> FindLayersRecursively(Object& object, std::string_view layer);

    // The damage that is left after the cubes between an explosion and its target. A wall that faces the explosion takes all
    // of the damage, and one at a flat angle takes half.
    static float ExplosionRaycast(Vector3 explosion, Vector3 target, float normalDamage);
    static float coverFactor(Vector3 explosion, Vector3 target, std::span<const RayHit> walls, float normalDamage);

    // The nearest hit on anything that isn't a part of `own`.
    static std::optional<RayHit> RaycastOther(const Object& own, Vector3 from, Vector3 direction, float length,
                                              LayerMask layers);

    static float DistanceToLine(Vector3 start, Vector3 direction, Vector3 point);
    static void HideRenderer(Object& object, bool hidden);
    static std::string HexColor(Color color);    // "FF8000"
};

// True if no cube stands between two places. Doors and the like may have moved since a shot that is judged later.
bool isFreeOfCubes(Vector3 from, Vector3 to);

struct UITools {
    // Switches off all children, and destroys them if `destroyThem` is set. Lists call this before they are filled again.
    static void removeAllChildren(Object& object, bool destroyThem);
};

}
