#pragma once

#include "engine/base/maths.h"

#include <optional>

// Where monsters appear: never right beside somebody.
namespace tess {

bool isAwayFromPlayers(Vector3 place);
std::optional<Vector3> anyMonsterPlace();    // of the map; a near one only when there is no other

}
