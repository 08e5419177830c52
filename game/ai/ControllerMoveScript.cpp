#include "game/ai/ControllerMoveScript.h"

#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/ai/botRules.h"
#include "game/core/GameLayer.h"
#include "game/rules/spawnPlaces.h"

namespace tess {

namespace {

constexpr float arrived = 1.2f;

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

}

void ControllerMoveScript::describe(Describe<ControllerMoveScript>&) {}

void ControllerMoveScript::created() {
    body_ = get<CharacterController>();
    agent_ = object().add<NavigationAgent>();
    agent_->updatePosition = agent_->updateRotation = false;
    agent_->stoppingDistance = 0.5f;
}

void ControllerMoveScript::SetSpeed(float speed) { agent_->speed = speed; }

void ControllerMoveScript::Stop() {
    way_ = Vector3(0);
    jumps_ = false;
    if (!agent_->isOnMesh()) return;
    agent_->setSimulatedPosition(transform().position());
    agent_->setStopped(true);
}

// The way of the agent

void ControllerMoveScript::WalkingFollowTarget(Vector3 target) {
    if (!agent_->isOnMesh()) return step(target - transform().position());
    const float tolerance = std::clamp(0.1f * glm::distance(transform().position(), target), 1.f, 10.f);
    if (!agent_->hasPath() || glm::distance(agent_->destination(), target) >= tolerance) agent_->setDestination(target);
    walk();
}

bool ControllerMoveScript::hasArrived() const { return glm::distance(transform().position(), goal_) < arrived; }

void ControllerMoveScript::RandomMoveAgent() {
    if (goalUntil_ < gameTime() || hasArrived()) {
        const std::vector<Vector3> places = allSpawnPlaces();
        if (!places.empty()) goal_ = anyOf(places);
        goalUntil_ = gameTime() + randomFloat(15, 30);
    }
    WalkingFollowTarget(goal_);
}

void ControllerMoveScript::walk() {
    agent_->setStopped(false);
    agent_->setSimulatedPosition(transform().position());
    const Vector3 velocity = level(agent_->velocity());
    way_ = glm::length(velocity) > 0.2f ? glm::normalize(velocity) : Vector3(0);
    getUnstuck();
}

// Steps of its own

bool ControllerMoveScript::isFree(Vector3 direction) const {
    constexpr float ahead = 1, knee = 0.7f;
    const Vector3 there = transform().position() + direction * ahead;
    const auto ground = navigation::sample(there, 0.8f);
    if (!ground || glm::distance(level(*ground), level(there)) > 0.3f) return false;
    return !physics::raycast(transform().position() + up * knee, direction, ahead, GameLayerMask::solid);
}

void ControllerMoveScript::step(Vector3 wanted) {
    if (agent_->isOnMesh()) {
        agent_->setSimulatedPosition(transform().position());
        agent_->setStopped(true);
    }
    const Vector3 direction = normalized(level(wanted));
    way_ = direction == Vector3(0)
               ? direction
               : bots::wayAround(direction, [this](Vector3 way) { return isFree(way); }).value_or(Vector3(0));
    jumps_ = false;
}

void ControllerMoveScript::RandomMovement(Vector3 around) {
    if (sideUntil_ < gameTime()) {
        const Vector3 to = normalized(level(around - transform().position()));
        const float aside = randomFloat(0, 1) < 0.5f ? -1 : 1;
        side_ = rotationAbout(up, aside * randomFloat(60, 110)) * to;
        sideUntil_ = gameTime() + randomFloat(0.5f, 1.6f);
    }
    step(side_);
}

void ControllerMoveScript::ToAvoid(Vector3 threat) {
    if (sideUntil_ < gameTime()) {
        side_ = rotationAbout(up, randomFloat(-60, 60)) * normalized(level(transform().position() - threat));
        sideUntil_ = gameTime() + randomFloat(0.5f, 1.6f);
    }
    step(side_);
}

// Whoever runs against something jumps, and soon tries another way.
void ControllerMoveScript::getUnstuck() {
    constexpr float patience = 0.25f, giveUp = 1;    // seconds
    jumps_ = false;
    if (escapeUntil_ > gameTime()) {
        way_ = escape_;
        return;
    }
    const bool isHeld = way_ != Vector3(0) && glm::length(level(body_->velocity())) < 0.3f * agent_->speed;
    if (!isHeld) {
        heldSince_ = gameTime();
        return;
    }
    jumps_ = gameTime() - heldSince_ > patience;
    if (gameTime() - heldSince_ < giveUp) return;
    escape_ = bots::wayAround(rotationAbout(up, randomFloat(0, 360)) * forward, [this](Vector3 way) {
                  return isFree(way);
              }).value_or(Vector3(0));
    escapeUntil_ = gameTime() + 0.7f;
    heldSince_ = gameTime();
}

}
