#include "game/ai/monsters/monsterRules.h"

#include <algorithm>
#include <limits>

namespace tess::monsters {

std::optional<size_t> choosePrey(const Senses& senses, std::span<const Prey> all) {
    std::optional<size_t> chosen;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < all.size(); ++i) {
        if (!all[i].isLiving || all[i].isMate) continue;
        const Vector3 way = all[i].position - senses.position;
        const float distance = glm::length(way);
        const bool isSeen = distance < senses.sight && angleBetween(way, senses.forward) < senses.angle;
        if (distance >= nearest || !(senses.isAngry || isSeen)) continue;
        nearest = distance;
        chosen = i;
    }
    return chosen;
}

HitArea areaOf(Vector3 position, Vector3 forward, Vector3 hit) {
    const float side = glm::cross(forward, hit - position).y;
    return side < 0 ? HitArea::left : side > 0 ? HitArea::right : HitArea::anywhere;
}

int damageAt(HitArea area, int damage, const Toughness& toughness) {
    if (area == HitArea::anywhere) return damage;
    const float part = area == HitArea::head ? toughness.head : toughness.body;
    return static_cast<int>(static_cast<float>(damage) * part + 1e-3f);
}

int pointsForShare(float damage, int maxHealth, int points) {
    const float whole = static_cast<float>(std::max(maxHealth, 1));
    return static_cast<int>(std::ceil(std::clamp(damage, 0.f, whole) / whole * static_cast<float>(points)));
}

}
