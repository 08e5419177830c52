#pragma once

#include "engine/base/maths.h"

namespace tess {

// Where an avatar looks that begins its life here: as it is turned, unless it can't walk on that way for some metres.
Quaternion openTurn(Vector3 feet, Quaternion turn);

}
