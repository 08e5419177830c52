#include "game/weapons/GazBias.h"

#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"

#include <algorithm>

namespace tess {

void GazBias::describe(Describe<GazBias>&) {}

void GazBias::start() {
    constexpr float deepest = 100, lifeTime = 25;    // metres, seconds
    if (auto ground = physics::raycast(transform().position(), -up, deepest, GameLayerMask::solid)) pos = ground->point;
    destroy(owner(), lifeTime);
}

void GazBias::update() {
    constexpr float speed = 0.5f;    // metres a second
    Vector3 place = transform().position();
    if (place.y <= pos.y) return;
    place.y = std::max(pos.y, place.y - speed * frameTime());
    transform().setPosition(place);
}

}
