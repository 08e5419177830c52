#pragma once

#include "engine/base/Ref.h"
#include "game/world/CubeGenAssets.h"

namespace tess {

class WorldCubes;

// The block world that is loaded; empty when there is none.
struct CubeGen {
    static inline Ref<WorldCubes> WCS;
    static inline Asset<CubeGenAssets> ASS;
};

}
