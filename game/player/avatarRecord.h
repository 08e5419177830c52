#pragma once

#include "engine/net/ViewStream.h"

namespace tess {

// What the client that runs an avatar tells of it, four times a second.
struct AvatarRecord {
    bool dead = false, crouches = false, hides = false, escaped = false, alphaZombie = false, panics = false;
    Vector3 position{0};
    Quaternion rotation = noRotation;
    Vector3 velocity{0};    // in its own frame
    int16_t weapon = -1, weaponSkin = -1;
    float pitch = 0;    // −90 to 90, in whole degrees

    void write(ViewStream& stream) const;
    // Throws WrongKind for a record that no avatar would write.
    static AvatarRecord read(ViewStream& stream);
};

}
