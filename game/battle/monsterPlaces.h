#pragma once

#include "engine/base/maths.h"

#include <optional>

// The places where monsters appear, away from players.
namespace tess {

bool isAwayFromPlayers(Vector3 place);
std::optional<Vector3> anyMonsterPlace();    // a place of the map; a place near players only when there is no other

}
