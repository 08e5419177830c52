/*
 * Registers the tuning values of an avatar under their names; there is no logic here, and the
 * defaults stand in the header.
 */
#include "game/weapons/PlayerConfig.h"

namespace tess {

// The strings are the names by which the fields are known outside the class, so they keep
// spellings such as folowSpeed and curentWeapon; changing one would cut off data that uses it.
void PlayerConfig::describe(Describe<PlayerConfig>& config) {
    // Some values count per point: with the defaults, 50 points of health take 50 * 0.2 = 10
    // seconds to come back, and a hit of 20 slows a zombie for 20 * 0.05 = 1 second.
    config.field("height", &PlayerConfig::height)
        .field("heightCrounch", &PlayerConfig::heightCrounch)
        .field("headHeight", &PlayerConfig::headHeight)
        .field("strafeSpeed", &PlayerConfig::strafeSpeed)
        .field("walkSpeed", &PlayerConfig::walkSpeed)
        .field("runSpeed", &PlayerConfig::runSpeed)
        .field("jumpTime", &PlayerConfig::jumpTime)
        .field("jumpSpeed", &PlayerConfig::jumpSpeed)
        .field("teleportDist", &PlayerConfig::teleportDist)
        .field("thirdPersonOffset", &PlayerConfig::thirdPersonOffset)
        .field("thirdPersonYMul", &PlayerConfig::thirdPersonYMul)
        .field("folowSpeed", &PlayerConfig::folowSpeed)
        .field("sensitivityY", &PlayerConfig::sensitivityY)
        .field("sensitivityAim", &PlayerConfig::sensitivityAim)
        .field("autoaimAngle", &PlayerConfig::autoaimAngle)
        .field("autoaimForce", &PlayerConfig::autoaimForce)
        .field("autoFireDist", &PlayerConfig::autoFireDist)
        .field("autoFireDistAim", &PlayerConfig::autoFireDistAim)
        .field("accuracyOffsetTime", &PlayerConfig::accuracyOffsetTime)
        .field("sniperNoAimAccuracy", &PlayerConfig::sniperNoAimAccuracy)
        .field("spreadSize", &PlayerConfig::spreadSize)
        .field("fullShotDelay", &PlayerConfig::fullShotDelay)
        .field("maxHealth", &PlayerConfig::maxHealth)
        .field("curentWeapon", &PlayerConfig::curentWeapon)
        .field("claws", &PlayerConfig::claws)
        .field("deltaTimeRegen", &PlayerConfig::deltaTimeRegen)
        .field("blockControlsMinDamage", &PlayerConfig::blockControlsMinDamage)
        .field("blockControlsPerHitpoint", &PlayerConfig::blockControlsPerHitpoint)
        .field("maxTimeSlowMo", &PlayerConfig::maxTimeSlowMo)
        .field("heartBeatPitch", &PlayerConfig::heartBeatPitch);
}

}
