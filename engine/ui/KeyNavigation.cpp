#include "engine/ui/KeyNavigation.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"
#include "engine/ui/events.h"

namespace tess {

void KeyNavigation::describe(Describe<KeyNavigation>& navigation) {
    navigation.field("up", &KeyNavigation::up)
        .field("down", &KeyNavigation::down)
        .field("left", &KeyNavigation::left)
        .field("right", &KeyNavigation::right)
        .method("OnKey", &KeyNavigation::takeKey);
}

void KeyNavigation::takeKey(Key key) {
    if (!isEnabled()) return;
    auto go = [&](const Ref<Object>& given, Vector2 direction) {
        Ref<Object> next = given ? given : neighbour(direction);
        if (next) ui::select(next);
    };
    switch (key) {
    case Key::Up: go(up, {0, 1}); break;
    case Key::Down: go(down, {0, -1}); break;
    case Key::Left: go(left, {-1, 0}); break;
    case Key::Right: go(right, {1, 0}); break;
    case Key::Return:
    case Key::Space: send("OnClick"); break;
    default: break;
    }
}

// Near, and rather straight ahead than to the side.
Ref<Object> KeyNavigation::neighbour(Vector2 direction) const {
    Ref<Object> best;
    float least = std::numeric_limits<float>::max();
    for (const Ref<KeyNavigation>& other : world().all<KeyNavigation>()) {
        if (other == *this || !other->isLive() || &other->object().root() != &object().root()) continue;
        const Vector2 way(other->transform().position() - transform().position());
        const float ahead = glm::dot(way, direction), aside = std::abs(way.x * direction.y - way.y * direction.x);
        const float cost = ahead + 2 * aside;
        if (ahead <= aside * 0.5f || cost >= least) continue;
        least = cost;
        best = other->owner();
    }
    return best;
}

}
