#pragma once

#include "engine/base/Ref.h"
#include "engine/base/maths.h"

#include <optional>
#include <vector>

namespace tess {

class Object;

inline constexpr Vector3 anywhere{1, 40, 1};    // where avatars appear when a map has no place for them

struct SpawnPlace {
    Vector3 position = anywhere;
    Quaternion rotation = noRotation;
};

// One of these places where nobody stands, by lot. When all of them are taken, free ground beside one.
SpawnPlace freePlace(const std::vector<Ref<Object>>& places, int team);

std::vector<Vector3> allSpawnPlaces();    // of any team

// The turn of the place where an avatar begins its life, or of the one beside it; none far from all of them.
std::optional<Quaternion> turnAt(Vector3 position);

}
