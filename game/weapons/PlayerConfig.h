#pragma once

#include "engine/scene/Template.h"

namespace tess {

// Movement, aim and toughness of one kind of avatar. The avatar's template has a PlayerConfig for people and one for zombies.
class PlayerConfig : public Resource {
    RECORD(PlayerConfig, Resource)

public:
    float height = 2, heightCrounch = 1.5f;    // standing and crouching
    float headHeight = 1.43f;                  // hits above this height are headshots
    float strafeSpeed = 4, walkSpeed = 4.6f, runSpeed = 5.7f;
    float jumpTime = 1, jumpSpeed = 6;
    float teleportDist = 2;    // a copy that is farther from its streamed place jumps there

    Vector3 thirdPersonOffset{0.5f, 0, -1.5f};
    float thirdPersonYMul = 0.8f;    // share of the pitch that the chest follows
    float folowSpeed = 10;           // of a dead player's camera
    float sensitivityY = 1, sensitivityAim = 0.5f;

    float autoaimAngle = 10, autoaimForce = 1;
    float autoFireDist = 30, autoFireDistAim = 90;
    float accuracyOffsetTime = 0.1f, sniperNoAimAccuracy = 20, spreadSize = 0.2f, fullShotDelay = 1;

    int maxHealth = 100, curentWeapon = 0;
    Asset<Template> claws;                     // model that replaces any melee weapon
    float deltaTimeRegen = 0.2f;               // seconds for a point of health
    int16_t blockControlsMinDamage = 10;       // harder hits slow zombies down
    float blockControlsPerHitpoint = 0.05f;    // seconds of slowing for each point of damage
    float maxTimeSlowMo = 3;
    float heartBeatPitch = 1;
};

}
