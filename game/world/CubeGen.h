#pragma once

#include "engine/base/Ref.h"
#include "game/world/CubeGenAssets.h"

namespace tess {

class WorldCubes;

// The block world that is being played in, where there is one.
struct CubeGen {
    static inline Ref<WorldCubes> WCS;
    static inline Asset<CubeGenAssets> ASS;
};

}
