#pragma once

#include "engine/net/ViewStream.h"

namespace tess {

bool isSound(Vector3 v);    // each part is a finite number

// State of an avatar, streamed four times a second by the client that runs it.
struct AvatarRecord {
    bool dead = false, crouches = false, hides = false, escaped = false, alphaZombie = false, panics = false;
    Vector3 position{0};
    Quaternion rotation = noRotation;
    Vector3 velocity{0};    // in the avatar's own frame
    int16_t weapon = -1, weaponSkin = -1;
    float pitch = 0;    // −90 to 90, in whole degrees

    void write(ViewStream& stream) const;
    // Throws WrongKind for a record with impossible values.
    static AvatarRecord read(ViewStream& stream);
};

}
