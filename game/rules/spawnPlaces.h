#pragma once

#include "engine/base/Ref.h"
#include "engine/base/maths.h"

#include <optional>
#include <vector>

namespace tess {

class Object;

inline constexpr Vector3 anywhere{1, 40, 1};    // where avatars appear on a map without spawn places

struct SpawnPlace {
    Vector3 position = anywhere;
    Quaternion rotation = noRotation;
};

// A random free place of the given ones. When all places are taken, the result is free ground beside one of them.
SpawnPlace freePlace(const std::vector<Ref<Object>>& places, int team);

std::vector<Vector3> allSpawnPlaces();    // of any team

bool isBeside(Vector3 position, const std::vector<Ref<Object>>& places);    // one of them

// The direction of the spawn place at this position or next to it; empty when none is near.
std::optional<Quaternion> turnAt(Vector3 position);

}
