#include "samples/Walker.h"

#include "engine/audio/AudioSource.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess::samples {

namespace {

constexpr float gravity = -12;
constexpr float lookSpeed = 340;    // degrees for a drag over the whole screen
constexpr float shotSeconds = 0.12f;

}

void Walker::describe(Describe<Walker>& walker) {
    walker.field("controls", &Walker::controls)
        .field("camera", &Walker::camera)
        .field("gun", &Walker::gun)
        .field("runSpeed", &Walker::runSpeed)
        .field("jumpSpeed", &Walker::jumpSpeed)
        .field("weapon", &Walker::weapon)
        .method("AEStopJump", &Walker::AEStopJump);
}

void Walker::start() {
    animator_ = get<Animator>();
    controller_ = get<CharacterController>();
    if (Ref<Object> hand = animator_->bone(Bone::rightHand); hand && gun) gun->setParent(hand.get(), Reparent::resetPose);
}

void Walker::update() {
    look();
    move();
    act();
}

void Walker::look() {
    if (input::pressed(Key::Mouse0)) input::captureMouse(true);
    if (input::pressed(Key::Escape)) input::captureMouse(false);
    Vector2 drag = controls->zone(0)->dragDelta() * lookSpeed;
    transform().turn({0, drag.x, 0});
    pitch_ = std::clamp(pitch_ - drag.y, -80.f, 80.f);
    if (camera) camera->transform().setLocalAngles({-pitch_, 0, 0});
}

void Walker::move() {
    Vector2 way = controls->stick(0)->vector() * runSpeed;
    bool grounded = controller_->isGrounded();
    if (grounded && rise_ < 0) rise_ = 0;
    if (grounded && input::pressed("Jump")) {
        rise_ = jumpSpeed;
        animator_->setTrigger("IsJump");
    }
    Vector3 speed = transform().directionToWorld({way.x, 0, way.y}) + up * rise_;
    rise_ += gravity * frameTime();
    controller_->move(speed * frameTime());

    animator_->setFloat("X", way.x);
    animator_->setFloat("Z", way.y);
    animator_->setFloat("Speed", glm::length(way));
    animator_->setFloat("Jump", rise_);
    animator_->setFloat("Y", pitch_);
}

void Walker::act() {
    for (int hold = 0; hold < 4; ++hold) {
        if (input::pressed(static_cast<Key>(static_cast<int>(Key::Digit1) + hold))) weapon = hold;
    }
    animator_->setInt("Weapon", weapon);
    if (input::axis("Fire1") == 0 || gameTime() < nextShot_) return;
    nextShot_ = gameTime() + shotSeconds;
    animator_->setTrigger("Shoot");
    if (gun) gun->get<AudioSource>()->play();
}

}
