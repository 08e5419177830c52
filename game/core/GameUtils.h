#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"

#include <optional>
#include <string>
#include <string_view>

namespace tess {

class GameUtils {
public:
    // Layers by name. All of them take inactive objects along.
    static void ChangeLayersRecursively(Object& object, std::string_view layer) { SetLayersRecursively(object, layer); }
    static void SetLayersRecursively(Object& object, std::string_view layer);
    static void SetLayersRecursively(Object& object, int layer) { object.setLayerOfAll(layer); }
    static void SetChildLayersRecursively(Object& object, std::string_view layer);    // not of the object itself
    static void ChangeLayersRecursively(Object& object, std::string_view from, std::string_view to);

    // Depth first, the object itself included; none when there is no such part.
    static Ref<Object> FindLayerRecursively(Object& object, int layer) { return object.findBelowOnLayer(layer); }
    static Ref<Object> FindLayersRecursively(Object& object, std::string_view layer);

    // What cubes between an explosion and its target leave of the damage: a wall that faces the blast takes all of it, one
    // that it glances off takes half.
    static float ExplosionRaycast(Vector3 explosion, Vector3 target, float normalDamage);
    static float coverFactor(Vector3 explosion, Vector3 target, std::span<const RayHit> walls, float normalDamage);

    // The nearest hit on anything that doesn't belong to the object.
    static std::optional<RayHit> RaycastOther(const Object& own, Vector3 from, Vector3 direction, float length, LayerMask layers);

    static float DistanceToLine(Vector3 start, Vector3 direction, Vector3 point);
    static void HideRenderer(Object& object, bool hidden);
    static std::string HexColor(Color color);    // "FF8000"
};

struct UITools {
    // Switches all children off, and destroys them when asked to: lists do it before they are filled again.
    static void removeAllChildren(Object& object, bool destroyThem);
};

}
