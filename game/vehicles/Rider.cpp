/*
 * Switches an avatar between walking and riding. sitDown() notes the time and the avatar's birth
 * time, stops its movement and collisions and, on its owner's client, hands over the view;
 * ExitTransport() undoes this and looks for a free place. The noted times let the exit tell an
 * ordinary leave from one after a death or a new life, when the avatar must not be moved.
 */
#include "game/vehicles/Rider.h"

#include "engine/graphics/Camera.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/player/PlayerScript.h"
#include "game/player/SmoothFollow.h"

#include <algorithm>
#include <utility>

namespace tess {

void Rider::describe(Describe<Rider>& rider) { rider.method("ExitTransport", &Rider::ExitTransport); }

void Rider::created() { avatar_ = get<PlayerScript>(); }

void Rider::sitDown() {
    satDownAt_ = gameTime();
    bornAt_ = avatar_->spawnTime;
    avatar_->isSeated = true;
    avatar_->moveDir = Vector3(0);
    if (Ref<CharacterController> feet = get<CharacterController>()) feet->setDetectsCollisions(false);
    if (!avatar_->isPlayedHere()) return;
    avatar_->setAimMode(false);
    avatar_->ChangeWeapon(-1, -2);
    if (!avatar_->isOwn()) return;
    avatar_->SetView(true);
    if (Ref<SmoothFollow> eyes = avatar_->cameraComp->get<SmoothFollow>()) eyes->setEnabled(false);
}

// A stalled line brings the seat and the next life in one frame. An avatar that hasn't started yet has no time of birth.
bool Rider::isInOldLife() const { return avatar_->dead || avatar_->spawnTime > (bornAt_ > 0 ? bornAt_ : satDownAt_); }

// Either time equals the game time only in the frame of the change; from the next frame on, both
// lie behind it.
bool Rider::hasJustMoved() const { return std::max(satDownAt_, stoodUpAt_) >= gameTime(); }

void Rider::ExitTransport(Vector3 exit) {
    // Clearing the flag here makes a second call do nothing, so the avatar isn't teleported twice.
    if (!std::exchange(avatar_->isSeated, false)) return;
    stoodUpAt_ = gameTime();
    if (Ref<SmoothFollow> eyes = avatar_->isOwn() ? avatar_->cameraComp->get<SmoothFollow>() : nullptr) {
        eyes->setEnabled(true);
        eyes->UnsetTemporaryTransform();
    }
    // After a death or a new birth, only the seat and the camera are given back; a teleport would
    // drag the new life to the old vehicle.
    if (isInOldLife()) return;
    if (Ref<CharacterController> feet = get<CharacterController>()) feet->setDetectsCollisions(true);
    if (!avatar_->isPlayedHere()) return;
    if (avatar_->isOwn()) avatar_->SetView(false);
    if (const auto place = placeToStand(exit)) avatar_->Teleport(*place);
    transform().setRotation(rotationAbout(up, avatar_->rotationX));
    avatar_->drawWeapon();
}

// The place on the seat's own side, or on the next side with room; above the seat when there is no room anywhere.
std::optional<Vector3> Rider::placeToStand(Vector3 exit) const {
    constexpr float radius = 0.35f, height = 1.8f, margin = 0.1f;
    const Vector3 seat = transform().position();
    const Quaternion heading = rotationAbout(up, transform().angles().y);
    const Vector3 head = up * (height - radius);
    for (float turn : {0.f, 180.f, 90.f, 270.f}) {
        // An exit 2 metres to the side is tried 2 metres away on both sides, then 3.2 metres away
        // along the vehicle.
        const float stretch = turn == 90 || turn == 270 ? 1.6f : 1;    // vehicles are longer than wide
        const Vector3 place = seat + heading * rotationAbout(up, turn) * exit * stretch + up * margin;
        const Vector3 way = place - seat;
        // The capsule test alone would accept a free place beyond a wall, so a ray at head height
        // must get there first.
        const bool isWalled = physics::raycast(seat + head, way, glm::length(way), GameLayerMask::solid).has_value();
        if (!isWalled && !physics::anyInCapsule(place + up * radius, place + head, radius, GameLayerMask::obstacles))
            return place;
    }
    return seat + up * height;
}

}
