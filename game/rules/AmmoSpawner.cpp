/*
 * Names the map's ammo and weapon lists for loading, and finds the world's first spawner, or none.
 */
#include "game/rules/AmmoSpawner.h"

#include "engine/scene/World.h"

namespace tess {

void AmmoSpawner::describe(Describe<AmmoSpawner>& map) {
    map.field("ammo", &AmmoSpawner::ammo).field("weapon", &AmmoSpawner::weapon);
}

Ref<AmmoSpawner> AmmoSpawner::ofMap() {
    const auto all = world().all<AmmoSpawner>();
    return all.empty() ? nullptr : all.front();
}

}
