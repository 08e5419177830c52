#pragma once

#include "engine/physics/Physics.h"

namespace tess {

struct GameLayer {
    static constexpr int Editor = 14;
    static constexpr int ThisPlayer = 9;    // the own avatar
    static constexpr int Player = 10;       // all others
    static constexpr int Bones = 17;        // colliders on the bones of avatars and monsters
    static constexpr int Spectator = 18;    // an avatar that is dead or hidden
    static constexpr int Item = 13;
    static constexpr int shootable = 23;
    static constexpr int World = 8;         // the cubes
};

// What a ray or an overlap looks for. Layer 0 is solid scenery, 12 the roots of monsters, 15 those of vehicles.
struct GameLayerMask {
    static constexpr LayerMask solid = 257;
    static constexpr LayerMask other_objects = 46081;
    static constexpr LayerMask items = 8192;
    static constexpr LayerMask itemsAndSoid = 8449;
    static constexpr LayerMask this_player = 512;
    static constexpr LayerMask player = 1024;
    static constexpr LayerMask bones = 131072;
    static constexpr LayerMask shootable = 8388608;
    static constexpr LayerMask other_objects_and_bones = 177153;
    static constexpr LayerMask all = 8566017;    // without the own avatar
};

}
