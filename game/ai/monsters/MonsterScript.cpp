#include "game/ai/monsters/MonsterScript.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Whereabouts.h"
#include "game/player/movement.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/spawnPlaces.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>
#include <limits>
#include <utility>

// The hunt of a monster. Its damage, death and respawn are in MonsterScript_damage.cpp.
namespace tess {

namespace {

constexpr float searchTargetListDeltaTime = 5, searchTargetDeltaTime = 0.5f;    // seconds
constexpr float turnSpeed = 400;           // degrees a second, towards the prey during an attack
constexpr float reachOfStranded = 5.5f;    // metres

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

}

void MonsterScript::describe(Describe<MonsterScript>& monster) {
    monster.field("monsterNum", &MonsterScript::monsterNum)
        .field("pointsForKillMe", &MonsterScript::pointsForKillMe)
        .field("maxHealth", &MonsterScript::maxHealth)
        .field("headshotMul", &MonsterScript::headshotMul)
        .field("bodyMul", &MonsterScript::bodyMul)
        .field("runSpeed", &MonsterScript::runSpeed)
        .field("slowMoSpeed", &MonsterScript::slowMoSpeed)
        .field("jumpSpeed", &MonsterScript::jumpSpeed)
        .field("viewAngle", &MonsterScript::viewAngle)
        .field("angryDist", &MonsterScript::angryDist)
        .field("distToHit", &MonsterScript::distToHit)
        .field("hitDeltaTime", &MonsterScript::hitDeltaTime)
        .field("hitDamage", &MonsterScript::hitDamage)
        .field("roarDeltaTime", &MonsterScript::roarDeltaTime)
        .field("roarSound", &MonsterScript::roarSound)
        .field("attackSound", &MonsterScript::attackSound)
        .field("deadSound", &MonsterScript::deadSound)
        .field("BossStepSount", &MonsterScript::BossStepSount)
        .field("ragdoll", &MonsterScript::ragdoll)
        .field("looseHand", &MonsterScript::looseHand)
        .field("weaponGO", &MonsterScript::weaponGO)
        .field("health", &MonsterScript::health)
        .field("isAngry", &MonsterScript::isAngry)
        .field("monsterBhv", &MonsterScript::monsterBhv)
        .field("createdFromRespawnNum", &MonsterScript::createdFromRespawnNum)
        .field("_localDamage", &MonsterScript::_localDamage)
        .method("SetRespawnNum", &MonsterScript::SetRespawnNum)
        .method("SetAngry", &MonsterScript::SetAngry)
        .method("ApplyDamage", &MonsterScript::ApplyDamage)
        .method("Freeze", &MonsterScript::Freeze)
        .method("UnFreeze", &MonsterScript::UnFreeze)
        .method("GetUp", &MonsterScript::GetUp)
        .method("GetUpEnd", &MonsterScript::GetUpEnd)
        .method("Respawn", &MonsterScript::Respawn)
        .method("AE_Attack", &MonsterScript::AE_Attack)
        .method("AE_BossStep", &MonsterScript::AE_BossStep)
        .method("AE_Ground", &MonsterScript::AE_Ground)
        .method("AE_StandUp", &MonsterScript::AE_StandUp)
        .remote("_SendMyParams", &MonsterScript::_SendMyParams, From::anyone)
        .remote("_HereAreMyParams", &MonsterScript::_HereAreMyParams)
        .remote("_ApplyDamage", &MonsterScript::_ApplyDamage, From::anyone)
        .remoteForAll("_Die", &MonsterScript::_Die)
        .remote("_CreateHit", &MonsterScript::_CreateHit)
        .remote("_Freeze", &MonsterScript::_Freeze, From::anyone)
        .remote("_UnFreeze", &MonsterScript::_UnFreeze)
        .remote("_respawn", &MonsterScript::_respawn)
        .remote("_wall", &MonsterScript::_wall)
        .remote("_BossStep", &MonsterScript::_BossStep);
}

void ZombieScript::describe(Describe<ZombieScript>&) {}

int MonsterScript::id() const { return -view()->id; }

// Set-up

void MonsterScript::created() {
    agent = get<NavigationAgent>();
    anim = get<Animator>();
    collider = get<Collider>();
    voice_ = get<AudioSource>();
    object().add<Whereabouts>();
    kind = 1;
    team = 0;
    correctPlayerPos = transform().position();
    correctPlayerRot = transform().rotation();
    if (!Tess::OH) return;
    const std::string name = object().name().substr(0, object().name().find("(copy)"));
    for (const MonsterDesc& row : Tess::OH->monsterKinds) {
        if (row.pointsForKillMe <= 0 || row.name() != name) continue;
        pointsForKillMe = row.pointsForKillMe;
        break;
    }
}

void MonsterScript::start() { MonsterStart(); }

void MonsterScript::MonsterStart() {
    health = maxHealth;
    nextRoarTime = gameTime() + 0.5f;
    appear(transform().position());
    if (runsHere())
        isAngry = !rules().monstersBeginCalm();
    else
        view()->call("_SendMyParams", view()->player());
}

// Tells a client that has just made its copy of this monster the respawn point and the health.
void MonsterScript::_SendMyParams(const CallInfo& info) {
    if (!dead && runsHere() && info.sender)
        view()->call("_HereAreMyParams", info.sender, createdFromRespawnNum, health, maxHealth, 1, 1, id());
}

void MonsterScript::_HereAreMyParams(int place, int healthNow, int healthMost, int, int, int, const CallInfo&) {
    if (dead || runsHere()) return;
    createdFromRespawnNum = place;
    health = healthNow;
    maxHealth = std::clamp(healthMost, 1, maxHealth);
}

// Frame

void MonsterScript::update() {
    static const Name speed = "Speed";
    if (dead) return;
    const bool isHere = runsHere();
    if (agent->isEnabled() != isHere) {    // also when this client has just become the master
        agent->setEnabled(isHere);
        // Copies count hits that no client has judged, and such hits kill nobody. The last master may have told any health.
        health = std::clamp(health, 1, maxHealth);
    }
    if (freezed) {
        halt();
        anim->setFloat(speed, 0);
        return;
    }
    roar();
    if (!isHere) {
        watchMaster();
        return follow();
    }
    pushDoors();
    if (gameTime() > nextThink) {
        nextThink = gameTime() + randomFloat(0.3f, 0.7f);
        Think();
    }
    UpdateMonsterAttack();
    anim->setFloat(speed, glm::length(agent->velocity()));
}

void MonsterScript::sound(const Asset<AudioClip>& clip, float pitch) {
    if (!voice_ || !clip) return;
    voice_->pitch = pitch;
    voice_->play(clip);
}

void MonsterScript::roar() {
    if (gameTime() <= nextRoarTime) return;
    nextRoarTime = gameTime() + randomFloat(roarDeltaTime.x, roarDeltaTime.y);
    sound(roarSound, randomFloat(0.9f, 1.1f));
}

// Copies

void MonsterScript::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(monsterBhv);
        stream.write(transform().position());
        stream.write(transform().rotation());
        stream.write(isHitting);
        stream.write(health);    // for the next master
        return;
    }
    constexpr float step = 3;    // metres; a copy that is farther off jumps there
    monsterBhv = stream.read<int>();
    const Vector3 place = stream.read<Vector3>();
    correctPlayerRot = stream.read<Quaternion>();
    isHitting = stream.read<int>();
    health = stream.read<int>();
    // A master who has just come back may not know of the death. Then the monster lives on for everybody. But a changed master
    // could let it rise again and again, and get the points for each death.
    if (dead && health > 0 && !rules().traits().monstersReturn && !std::exchange(hasRisen_, true)) rise();
    const float way = glm::distance(place, correctPlayerPos), silence = gameTime() - std::exchange(newsAt_, gameTime());
    const bool walked = hasNews_ && way < step;
    if (!hasNews_ || way > step + runSpeed * silence) appear(place);
    pace_ = walked ? (place - lastPlace_) * static_cast<float>(Realtime::streamsPerSecond) : Vector3(0);
    if (!walked) transform().setPose(place, correctPlayerRot);
    correctPlayerPos = lastPlace_ = place;
    hasNews_ = true;
}

void MonsterScript::follow() {
    static const Name speed = "Speed";
    constexpr float trust = 0.85f, ease = 8;    // shares: of the last speed, and of the missing turn in a second
    const Vector3 place = transform().position();
    const Vector3 way = movement::glide(place, correctPlayerPos, pace_ * trust * frameTime(), frameTime());
    transform().setPose(place + way, slerp(transform().rotation(), correctPlayerRot, clamp01(ease * frameTime())));
    shownSpeed_ = moveTowards(shownSpeed_, glm::length(pace_), 20 * frameTime());
    anim->setFloat(speed, shownSpeed_);
}

// The hunt

bool MonsterScript::isPrey(const Pawn& avatar) const { return avatar.team != team; }

float MonsterScript::distanceTo(const Pawn& other) const {
    return glm::distance(transform().position(), other.transform().position());
}

void MonsterScript::halt() {
    if (agent->isOnMesh()) agent->setStopped(true);
}

void MonsterScript::face(Vector3 point) {
    const Vector3 way = level(point - transform().position());
    if (way == Vector3(0)) return;
    transform().setRotation(rotateTowards(transform().rotation(), lookRotation(way), turnSpeed * frameTime()));
}

void MonsterScript::UpdateMonsterAttack() {
    search();
    if (monsterBhv != chase) cameAt_ = gameTime();
    if (monsterBhv == chase)
        pursue();
    else if (monsterBhv == melee)
        strike();
    else
        halt();
}

void MonsterScript::search() {
    if (gameTime() - lastSearchTargetListTime > searchTargetListDeltaTime) {
        lastSearchTargetListTime = gameTime();
        targetsGO.clear();
        for (const Ref<Object>& avatar : world().tagged("Player")) {
            if (Ref<Pawn> pawn = avatar->get<Pawn>()) targetsGO.push_back(pawn);
        }
    }
    if (monsterBhv > chase || gameTime() - lastSearchTargetTime <= searchTargetDeltaTime) return;
    lastSearchTargetTime = gameTime();
    std::vector<monsters::Prey> all;
    for (const Ref<Pawn>& pawn : targetsGO) {
        const bool isLiving = pawn && pawn->presence() == Presence::living;
        all.push_back({isLiving ? pawn->transform().position() : zero, isLiving, isLiving && !isPrey(*pawn)});
    }
    const auto chosen =
        monsters::choosePrey({transform().position(), transform().forward(), isAngry, angryDist, viewAngle}, all);
    if (!chosen) return;
    targetPlayer = targetsGO[*chosen];
    monsterBhv = chase;
}

// A stranded monster comes back elsewhere: there may be no way to its prey, and players shouldn't have to search for the
// last monster of a wave.
void MonsterScript::comeFromElsewhere() {
    cameAt_ = jumpedAt_ = gameTime();
    if (agent->isOnMesh()) agent->setSimulatedPosition(nextPlace());
}

bool MonsterScript::hasOwnPlaces() {
    return !rules().traits().monstersReturn && Tess::WHS && !Tess::WHS->monsterRespawnS.empty();
}

Vector3 MonsterScript::nextPlace() const {
    return hasOwnPlaces() ? anyOf(Tess::WHS->monsterRespawnS)->transform().position() : rules().placeFor(team).position;
}

void MonsterScript::pursue() {
    constexpr float patience = 12;    // seconds
    if (glm::distance(transform().position(), cameTo_) > 1) {
        cameTo_ = transform().position();
        cameAt_ = gameTime();
    } else if (gameTime() - cameAt_ > patience) {
        comeFromElsewhere();
    }
    isHitting = calm;
    if (gameTime() < nextMoveTime || isHeldUp_) return halt();
    if (!hasPrey()) {
        monsterBhv = idle;
        return;
    }
    const Vector3 prey = targetPlayer->transform().position();
    const float distance = distanceTo(*targetPlayer);
    if (gameTime() - lastHitTime > hitDeltaTime) isStranded_ = standsBefore(*targetPlayer);    // its blow has landed
    if (distance <= reach()) {
        monsterBhv = melee;
        return;
    }
    if (!agent->isOnMesh()) return;
    agent->setStopped(false);
    agent->speed = slowMoSpeedDelay > gameTime() ? slowMoSpeed : runSpeed;
    // Asks for a new path only when the last one has been found and the prey has moved on.
    if (agent->isPathPending()) return;
    if (!agent->hasPath() || glm::distance(agent->destination(), prey) > std::clamp(distance * 0.2f, 0.3f, 8.f))
        agent->setDestination(prey);
}

// A monster at the end of its path reaches farther, so players aren't safe in water, on a fountain or on crates.
bool MonsterScript::standsBefore(const Pawn& prey) const {
    constexpr float hesitates = 1.5f, arrived = 0.5f, eyes = 1.5f;    // seconds, metres
    if (gameTime() - cameAt_ < hesitates || distanceTo(prey) > reachOfStranded) return false;
    if (!agent->hasPath() || agent->remainingDistance() > arrived) return false;
    const Vector3 way = prey.transform().position() - transform().position();
    return !physics::raycast(transform().position() + up * eyes, normalized(way), glm::length(way), GameLayerMask::solid);
}

Hazard::Harm MonsterScript::harm() const {
    return {WeaponType::Bot, hitDamage, reachOfStranded, hitDeltaTime, false, runSpeed, harmlessFor()};
}

// Seconds by which a stalled line may have delayed the news of its master.
float MonsterScript::lateness() const {
    const Ref<PlayerScript> master = runsHere() ? nullptr : PlayerScript::OfPlayer(view()->player());
    return master ? static_cast<float>(master->lateness()) : 0;
}

// A changed master could let a monster appear beside its prey. Players see it there for a moment before it can strike. He could also
// keep a dead one, which nobody sees. Its last shot may still be on its way.
float MonsterScript::harmlessFor() const {
    constexpr float moment = 3;    // seconds
    if (dead && gameTime() > diedAt_ + static_cast<float>(delays::longestSilence)) return std::numeric_limits<float>::max();
    return std::max(0.f, jumpedAt_ + moment - gameTime());
}

// Monsters come from the places of the map. One that appears elsewhere counts as if it still had to walk there. A client that comes into
// the room, or back, finds them where they are.
void MonsterScript::appear(Vector3 place) {
    if (view()->wasHereFirst() && !hasNews_) return;
    constexpr float beside = 6;    // metres from such a place
    std::vector<Vector3> places;
    if (hasOwnPlaces()) {
        for (const Ref<MonsterRespawnScript>& point : Tess::WHS->monsterRespawnS)
            places.push_back(point->transform().position());
    } else {
        places = allSpawnPlaces();
    }
    float way = places.empty() || view()->wasHereFirst() ? 0 : std::numeric_limits<float>::max();
    for (Vector3 each : places) way = std::min(way, std::max(0.f, glm::distance(each, place) - beside));
    jumpedAt_ = std::max(jumpedAt_, gameTime() - lateness() + way / runSpeed);
}

float MonsterScript::reach() const { return isStranded_ ? reachOfStranded : distToHit; }

void MonsterScript::strike() {
    halt();
    if (!hasPrey() || !isPrey(*targetPlayer)) {
        monsterBhv = idle;
        return;
    }
    face(targetPlayer->transform().position());
    const bool isReady = gameTime() - lastHitTime > hitDeltaTime && gameTime() >= nextMoveTime && harmlessFor() == 0;
    if (!isReady) return;
    if (distanceTo(*targetPlayer) > reach()) {
        monsterBhv = chase;
        return;
    }
    lastHitTime = gameTime();
    CreateHit();
    if (isStranded_) monsterBhv = chase;    // there may be a way by now
}

void MonsterScript::CreateHit() { view()->call("_CreateHit", To::all); }

void MonsterScript::_CreateHit(const CallInfo&) {
    if (dead) return;
    anim->setTrigger("IsAttack");
    if (weaponGO) weaponGO->send("AttackWeapon");
    isHitting = hitting;
}

void MonsterScript::AE_Attack() {
    if (dead) return;
    sound(attackSound);
    if (runsHere()) RealHit();
}

void MonsterScript::RealHit() {
    if (!targetPlayer || distanceTo(*targetPlayer) > reach()) return;
    auto hit = hitOf(hitDamage);
    hit->weaponType = WeaponType::Bot;
    hit->damagePos = targetPlayer->transform().position() + up;
    hit->damageDir = normalized(transform().position() - targetPlayer->transform().position());
    targetPlayer->object().send("ApplyDamage", hit);
}

Asset<DamageMessage> MonsterScript::hitOf(float damage) const {
    auto hit = make<DamageMessage>();
    hit->damage = runsHere() ? static_cast<int16_t>(damage) : int16_t(0);
    hit->id_killer = id();
    hit->team = getTeam();
    hit->attacker = const_cast<MonsterScript&>(*this);
    return hit;
}

// Doors aren't part of the navigation mesh, so monsters walk into closed ones and push them here.
void MonsterScript::pushDoors() {
    constexpr float reach = 1, look = 0.25f;
    if (nextRayTime > gameTime()) return;
    nextRayTime = gameTime() + look;
    const auto door = physics::raycast(transform().position() + up, transform().forward(), reach, GameLayerMask::items);
    isHeldUp_ = door && !door->collider->isTrigger();
    if (!isHeldUp_) return;
    nextRayTime = gameTime() + 1;
    door->collider->object().sendUp("MonsterHit", transform().position());
}

// Hits don't make the monster stagger meanwhile.
void MonsterScript::_wall(bool on, const CallInfo&) { anim->setBool("Wall", on); }

// Each client's clip has this event, so nobody needs to send it.
void MonsterScript::_BossStep(const CallInfo&) { AE_BossStep(); }

void MonsterScript::AE_BossStep() {
    if (!dead && BossStepSount) Tess::PlayClipAtPoint(BossStepSount, transform().position(), 1, randomFloat(0.9f, 1.1f));
}

}
