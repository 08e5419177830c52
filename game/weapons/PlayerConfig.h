#pragma once

#include "engine/scene/Template.h"

namespace tess {

// How avatars of one kind move, aim and take hits. A template has one for people and one for zombies.
class PlayerConfig : public Resource {
    RECORD(PlayerConfig, Resource)

public:
    float height = 2, heightCrounch = 1.5f;    // standing and crouching
    float headHeight = 1.43f;                  // hits above are headshots
    float strafeSpeed = 4, walkSpeed = 4.6f, runSpeed = 5.7f;
    float jumpTime = 1, jumpSpeed = 6;
    float teleportDist = 2;    // copies that are farther from their place jump there

    Vector3 thirdPersonOffset{0.5f, 0, -1.5f};
    float thirdPersonYMul = 0.8f;    // how far the chest follows the look up and down
    float folowSpeed = 10;           // of the camera of the dead
    float sensitivityY = 1, sensitivityAim = 0.5f;

    float autoaimAngle = 10, autoaimForce = 1;
    float autoFireDist = 30, autoFireDistAim = 90;
    float accuracyOffsetTime = 0.1f, sniperNoAimAccuracy = 20, spreadSize = 0.2f, fullShotDelay = 1;

    int maxHealth = 100, curentWeapon = 0;
    Asset<Template> claws;                     // in place of whatever blade it has
    float deltaTimeRegen = 0.2f;               // seconds for a point of health
    int16_t blockControlsMinDamage = 10;       // hits above slow zombies,
    float blockControlsPerHitpoint = 0.05f;    // by so many seconds a point
    float maxTimeSlowMo = 3;
    float heartBeatPitch = 1;
};

}
