#include "game/ai/ControllerMoveScript.h"

#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/ai/botRules.h"
#include "game/core/GameLayer.h"
#include "game/player/PlayerScript.h"
#include "game/rules/openTurn.h"
#include "game/rules/spawnPlaces.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

constexpr float arrived = 1.2f;

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

// Reachable places all over the map.
std::vector<Vector3> landmarks() {
    std::vector<Vector3> places = allSpawnPlaces();
    for (const Ref<Object>& loot : world().tagged("RespWeapons")) places.push_back(loot->transform().position());
    return places;
}

}

void ControllerMoveScript::describe(Describe<ControllerMoveScript>&) {}

void ControllerMoveScript::created() {
    body_ = get<CharacterController>();
    agent_ = object().add<NavigationAgent>();
    agent_->updatePosition = agent_->updateRotation = false;
    agent_->radius = body_->radius();
    agent_->stoppingDistance = 0.5f;
}

void ControllerMoveScript::SetSpeed(float speed) { agent_->speed = speed; }
void ControllerMoveScript::setInTheWay(bool isInTheWay) { agent_->setEnabled(isInTheWay); }

void ControllerMoveScript::Jump(float speed) {
    PlayerScript& avatar = *get<PlayerScript>();
    if (!std::exchange(avatar.grounded, false)) return;
    avatar.moveDir.y = speed;
}

void ControllerMoveScript::Stop() {
    way_ = Vector3(0);
    jumps_ = follows_ = false;
    held_ = Flag::Idle;
    heldFor_ = 0;
    if (!agent_->isOnMesh()) return;
    agent_->setSimulatedPosition(transform().position());
    agent_->setStopped(true);
}

// Ways of the navigation agent

void ControllerMoveScript::WalkingFollowTarget(Vector3 target) {
    if (!agent_->isOnMesh()) return TranslateTo(target);
    const float distance = glm::distance(transform().position(), target);
    const float tolerance = std::clamp(0.1f * distance, 1.f, 10.f);
    const bool isOld = glm::distance(agent_->destination(), target) >= tolerance && nextPath_ < gameTime();
    if (isOld || !(agent_->hasPath() || agent_->isPathPending())) {
        // A new path first leads straight to the target, which doesn't work when the target is on another floor.
        constexpr float beginning = 0.3f, lastsPerMetre = 0.05f;    // seconds
        agent_->setDestination(target);
        nextPath_ = gameTime() + beginning + lastsPerMetre * distance;
    }
    walk();
    const bool leadsThere = agent_->hasPath() && glm::distance(agent_->destination(), target) < tolerance;
    const bool endsShort = leadsThere && distance > 2 && agent_->remainingDistance() <= agent_->stoppingDistance;
    if (!endsShort || escapeUntil_ >= gameTime()) return;
    goOffTheMesh(target);
    goalUntil_ = nextPath_ = 0;    // the next wander has a new goal
}

// When the mesh has no way: steps off the obstacle it stands on, or jumps onto the one before it. If the last try has led
// nowhere, the bot tries any direction.
void ControllerMoveScript::goOffTheMesh(Vector3 target) {
    constexpr float deepest = 5, moved = 0.5f;
    const Vector3 here = level(transform().position()), last = std::exchange(leftMeshAt_, here);
    const bool hasFailed = glm::distance(here, last) < moved;
    const Vector3 wanted = hasFailed ? rotationAbout(up, randomFloat(0, 360)) * forward : normalized(level(target) - here);
    escapeAlong(wanted, [this](Vector3 way) {
        return physics::raycast(transform().position() + way + up, -up, deepest, GameLayerMask::solid).has_value();
    });
    if (randomFloat(0, 1) < 0.3f) OnRandomMove();
}

void ControllerMoveScript::escapeAlong(Vector3 wanted, const std::function<bool(Vector3)>& isFree) {
    escape_ = bots::wayAround(wanted, isFree).value_or(-way_);
    escapeUntil_ = gameTime() + 0.7f;
    heldFor_ = 0;
}

// The goal lies behind the leaf, on its other side, so that the next way doesn't lead back into the corner.
void ControllerMoveScript::goAround(Vector3 hinge, Vector3 middle) {
    if (escapeUntil_ > gameTime()) return;
    constexpr float clear = 0.5f;    // metres between the edge and the bot's middle
    const Vector3 along = level(middle - hinge), outward = normalized(along), across = rotationAbout(up, 90) * outward;
    const Vector3 here = level(transform().position() - hinge);
    const float side = glm::dot(here, across) > 0 ? -1.f : 1.f;
    const Vector3 way = along * 2.f + outward * clear + across * side * clear - here;
    escape_ = normalized(way);
    escapeUntil_ = gameTime() + glm::length(way) / std::max(1.f, agent_->speed);
    heldFor_ = 0;
}

bool ControllerMoveScript::isAt(Vector3 place) const { return glm::distance(transform().position(), place) < arrived; }

void ControllerMoveScript::RandomMoveAgent() {
    if (goalUntil_ < gameTime() || isAt(goal_)) {
        const std::vector<Vector3> places = landmarks();
        if (!places.empty()) goal_ = anyOf(places);
        goalUntil_ = gameTime() + randomFloat(15, 30);
    }
    WalkingFollowTarget(goal_);
}

void ControllerMoveScript::Retreat(std::span<const Vector3> hunters, bool isChased) {
    const bool isThere = isAt(goal_);
    if (isThere && !isChased && restsUntil_ == 0) rest(randomFloat(1.5f, 4));
    if (rests() && !isChased) return Stop();
    const bool isBarred =
        nextRefuge_ < gameTime() &&
        std::ranges::any_of(
            hunters, [this](Vector3 hunter) { return bots::leadsPast(transform().position(), goal_, hunter); });
    if (goalUntil_ < gameTime() || isThere || isBarred) {
        constexpr float pause = 1.5f;    // seconds, so that the bot doesn't turn back and forth
        nextRefuge_ = gameTime() + pause;
        const std::vector<Vector3> places = landmarks();
        const auto refuge = bots::chooseRefuge(transform().position(), hunters, places, dice());
        if (refuge)
            goal_ = places[*refuge];
        else if (isThere && !places.empty())
            goal_ = anyOf(places);    // a cornered bot runs past its hunters instead of waiting for them
        goalUntil_ = gameTime() + (isChased ? randomFloat(2, 4) : randomFloat(10, 20));
        restsUntil_ = 0;
    }
    WalkingFollowTarget(goal_);
}

void ControllerMoveScript::Guard(Vector3 place) {
    constexpr float farthest = 4.5f;    // metres from the place
    if (rests()) return Stop();
    const bool isFar = glm::distance(goal_, place) > farthest;
    if (isAt(goal_) && !isFar && restsUntil_ == 0) return rest(randomFloat(1, 3));
    if (isFar || restsUntil_ != 0 || goalUntil_ < gameTime()) {
        goal_ = otherSideOf(place);
        goalUntil_ = gameTime() + randomFloat(2, 4);
        restsUntil_ = 0;
    }
    WalkingFollowTarget(goal_);
}

// The farthest from the bot of some points all around the place. Many directions lead into walls.
Vector3 ControllerMoveScript::otherSideOf(Vector3 place) const {
    constexpr float nearest = 2.5f, farthest = 3.5f;    // metres from the place
    constexpr float step = 30;                          // degrees
    Vector3 chosen = place;
    for (float angle = randomFloat(0, step); angle < 360; angle += step) {
        const Vector3 beside = rotationAbout(up, angle) * forward * randomFloat(nearest, farthest);
        const Vector3 found = navigation::sample(place + beside, 1).value_or(place);
        if (glm::distance(transform().position(), found) > glm::distance(transform().position(), chosen)) chosen = found;
    }
    return chosen;
}

void ControllerMoveScript::rest(float seconds) {
    restsUntil_ = gameTime() + seconds;
    outlook_ = yawOf(openTurn(transform().position(), transform().rotation()) * forward);
}

void ControllerMoveScript::walk() {
    follows_ = true;
    agent_->setStopped(false);
    agent_->setSimulatedPosition(transform().position());
    const Vector3 velocity = level(agent_->velocity());
    way_ = glm::length(velocity) > 0.2f ? glm::normalize(velocity) : wayPastOthers();
    getUnstuck();
}

// The agent waits for others in its way. The bot goes on around them, as a player does.
Vector3 ControllerMoveScript::wayPastOthers() const {
    const std::vector<Vector3> corners = agent_->corners();
    if (corners.empty() || agent_->remainingDistance() <= agent_->stoppingDistance) return Vector3(0);
    return normalized(level(corners.front() - transform().position()));
}

std::optional<Vector3> ControllerMoveScript::pointAhead(float distance) const {
    if (!follows_ || escapeUntil_ > gameTime()) return {};
    Vector3 last = transform().position();
    for (Vector3 corner : agent_->corners()) {
        const float part = glm::distance(last, corner);
        if (part >= distance) return last + (corner - last) * (distance / part);
        distance -= part;
        last = corner;
    }
    return last == transform().position() ? std::nullopt : std::optional(last);
}

void ControllerMoveScript::OnRandomMove() {
    if (!runsAnywhere()) _randomRunTime = gameTime() + randomFloat(2, 4);
}

bool ControllerMoveScript::runsAnywhere() const { return _randomRunTime > gameTime(); }

// Steps without the agent

bool ControllerMoveScript::isFree(Vector3 direction) const {
    constexpr float ahead = 1, knee = 0.7f;
    const Vector3 there = transform().position() + direction * ahead;
    const auto ground = navigation::sample(there, 0.8f);
    if (!ground || glm::distance(level(*ground), level(there)) > 0.3f) return false;
    return !physics::raycast(transform().position() + up * knee, direction, ahead, GameLayerMask::solid);
}

void ControllerMoveScript::step(Vector3 wanted) {
    follows_ = false;
    if (agent_->isOnMesh()) {
        agent_->setSimulatedPosition(transform().position());
        agent_->setStopped(true);
    }
    const Vector3 direction = normalized(level(wanted));
    if (detourUntil_ < gameTime() || glm::dot(direction, detourFrom_) < 0.9f) {
        detourFrom_ = direction;
        detour_ = direction == Vector3(0)
                      ? direction
                      : bots::wayAround(direction, [this](Vector3 way) { return isFree(way); }).value_or(direction);
        detourUntil_ = gameTime() + 0.25f;
    }
    way_ = detour_;
    getUnstuck();
}

void ControllerMoveScript::TranslateTo(Vector3 target) { step(target - transform().position()); }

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

// A bot that is stuck jumps, and after a second tries another way.
void ControllerMoveScript::getUnstuck() {
    constexpr float patience = 0.25f, giveUp = 1, step = 0.5f;    // seconds; metres
    jumps_ = false;
    const bool escapes = escapeUntil_ > gameTime();
    if (escapes) way_ = escape_;
    if (glm::distance(level(transform().position()), heldAt_) > step) {
        heldAt_ = level(transform().position());
        heldFor_ = 0;
    }
    const bool isHeld = way_ != Vector3(0) && glm::length(level(body_->velocity())) < 0.3f * agent_->speed;
    held_ = isHeld ? Flag::Stuck : way_ == Vector3(0) ? Flag::Idle : Flag::Walk;
    if (!isHeld) return;
    heldFor_ += frameTime();
    jumps_ = heldFor_ > patience;
    if (escapes || heldFor_ < giveUp) return;
    escapeAlong(rotationAbout(up, randomFloat(0, 360)) * forward, [this](Vector3 way) { return isFree(way); });
}

}
