/*
 * Helps game code to work on whole object trees and to ask the physics engine about lines between
 * two places. The layer methods turn a name into a number with layerByName and then work on the
 * object and its parts. The ray functions pick their targets by layer, so their answers depend on
 * objects having the right layer. ExplosionRaycast only collects the walls on the way, and
 * coverFactor computes the damage from them without touching the physics world.
 */
#include "game/core/GameUtils.h"

#include "engine/base/format.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "game/core/GameLayer.h"

namespace tess {

void GameUtils::SetLayersRecursively(Object& object, std::string_view layer) { object.setLayerOfAll(layerByName(layer)); }

void GameUtils::SetChildLayersRecursively(Object& object, std::string_view layer) {
    // Starts at the children, and each call then changes the child together with everything below
    // it.
    for (Object* child : object.children()) SetLayersRecursively(*child, layer);
}

// Both names are looked up once, before the visit. Parts on other layers keep theirs, so a tree
// with mixed layers stays mixed.
void GameUtils::ChangeLayersRecursively(Object& object, std::string_view from, std::string_view to) {
    int old = layerByName(from), changed = layerByName(to);
    object.visit([&](Object& part) {
        if (part.layer() == old) part.setLayer(changed);
        return true;
    });
}

Ref<Object> GameUtils::FindLayersRecursively(Object& object, std::string_view layer) {
    return object.findBelowOnLayer(layerByName(layer));
}

float GameUtils::ExplosionRaycast(Vector3 explosion, Vector3 target, float normalDamage) {
    Vector3 way = target - explosion;
    // The ray ends at the target, so walls behind it don't count. Only the World layer is asked,
    // so scenery on the Default layer, avatars and vehicles give no cover.
    return coverFactor(explosion, target, physics::raycastAll(explosion, way, glm::length(way), layerBit(GameLayer::World)),
                       normalDamage);
}

// The angle lies between the wall's normal and the way back to the explosion, so 0 degrees is a
// wall that faces it squarely. The halves multiply: two walls at 60 degrees, both more than 1 away
// from the explosion, leave 25 of 100 damage, and a further one at 30 degrees leaves 0.
float GameUtils::coverFactor(Vector3 explosion, Vector3 target, std::span<const RayHit> walls, float normalDamage) {
    for (const RayHit& wall : walls) {
        float angle = angleBetween(wall.normal, explosion - target);
        // This test comes before the one for distance, so a wall that the ray merely grazes takes
        // nothing even right beside the explosion.
        if (angle >= 80) continue;
        if (angle <= 50 || glm::distance(wall.point, explosion) <= 1) return 0;
        normalDamage *= 0.5f;
    }
    return normalDamage;
}

// Only the World layer blocks the way here. Solid scenery on the Default layer doesn't, unlike in
// a query with GameLayerMask::solid.
bool isFreeOfCubes(Vector3 from, Vector3 to) {
    return !physics::raycast(from, to - from, glm::distance(from, to), layerBit(GameLayer::World));
}

// `own` must be the root of its tree, because each hit is compared by its root. With a child as
// `own`, no hit would be left out. The first hit that passes is returned, so the result is the
// nearest one only as long as raycastAll gives its hits in order of distance.
std::optional<RayHit> GameUtils::RaycastOther(const Object& own, Vector3 from, Vector3 direction, float length,
                                              LayerMask layers) {
    for (const RayHit& hit : physics::raycastAll(from, direction, length, layers)) {
        if (&hit.collider->object().root() != &own) return hit;
    }
    return {};
}

// The length of the cross product is the distance times the length of `direction`, so `direction`
// must have length 1. From the origin along (1, 0, 0), the point (5, 3, 0) gives (0, 0, 3) and
// thus 3. The line has no ends: points behind `start` are measured in the same way.
float GameUtils::DistanceToLine(Vector3 start, Vector3 direction, Vector3 point) {
    return glm::length(glm::cross(direction, point - start));
}

void GameUtils::HideRenderer(Object& object, bool hidden) { showAll(object, !hidden); }

// The alpha value is left out. Each channel takes two digits, so the text always has six.
std::string GameUtils::HexColor(Color color) {
    Color32 bytes = toBytes(color);
    return formatText("{0:X2}{1:X2}{2:X2}", int(bytes.r), int(bytes.g), int(bytes.b));
}

void UITools::removeAllChildren(Object& object, bool destroyThem) {
    // The loop runs over a copy, because switching off or destroying a child can change the
    // object's own list of children.
    std::vector<Ref<Object>> children(object.children().begin(), object.children().end());
    for (const Ref<Object>& child : children) {
        if (!child) continue;
        child->setActive(false);
        if (destroyThem) destroy(*child);
    }
}

}
