#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Ragdoll.h"
#include "engine/scene/World.h"
#include "game/ai/monsters/MonsterScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/packs.h"
#include "game/player/Conduct.h"
#include "game/player/DeadPawn.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/attacks.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

// Damage, death and respawn of a monster.
namespace tess {

using monsters::HitArea;

namespace {

constexpr float longestFreeze = 10;    // seconds
constexpr int demon = 4;               // its row in the table of kinds
constexpr int bursts = -11;            // the health at which a strong weapon leaves no body

bool tearsApart(int weaponType) {
    const WeaponParamsObj* weapon = InventoryScript::findWeapon(weaponType);
    return weapon ? weapon->gibs : weaponType == WeaponType::Grenade;
}

bool isBloodless() { return Tess::OH && Tess::OH->ForChild; }

}

bool MonsterScript::isOnGround() const {
    const Ref<Ragdoll> body = get<Ragdoll>();
    return body && body->ragdolled();
}

// Hits

// Runs on the client that found the hit, usually the shooter's.
void MonsterScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    PlayerBlood(hit->damagePos, hit->damageDir, hit->weaponType);
    if (dead || hit->damage == 0) return;    // a copy of the shot
    const Ref<PlayerScript> killer = PlayerScript::FromId(hit->id_killer);
    if (killer && killer->isOwn()) {
        killer->DamageOther(*this);
        _localDamage += static_cast<float>(hit->damage);
    }
    HitArea area = monsters::areaOf(transform().position(), transform().forward(), hit->damagePos);
    if (hit->tr && hit->tr == anim->bone(Bone::head)) area = HitArea::head;
    if (hit->weaponType == WeaponType::Grenade) area = HitArea::anywhere;
    const int16_t damage = hit->weaponType == WeaponType::Damn ? int16_t(0) : hit->damage;
    view()->call("_ApplyDamage", To::all, damage, hit->id_killer, hit->team, hit->weaponType, static_cast<int>(area));
}

void MonsterScript::_ApplyDamage(int16_t damage, int killerId, int, int16_t weaponType, int area, const CallInfo& info) {
    const Attack attack{damage, killerId, weaponType};
    if (dead || damage < 0 || area < 0 || area > static_cast<int>(HitArea::right) || !mayHurt(*this, attack, info)) return;
    if (!Conduct::canBe(*view(), attack, info)) return;
    const int counted = std::min<int>(damage, mostDamageOf(attack, PlayerScript::FromId(killerId)));
    lastArea_ = static_cast<HitArea>(area);
    const int cost = monsters::damageAt(lastArea_, counted, {headshotMul, bodyMul});
    nextMoveTime = std::max(nextMoveTime, gameTime() + 0.1f);
    lastLeft_ = health -= cost;    // copies count, too, since the master may be gone before his stream tells of this hit
    suffered_ += cost;
    if (runsHere()) {
        isAngry = true;
        slowMoSpeedDelay = gameTime() + static_cast<float>(counted) * 0.1f;
        if (health <= 0) return Die(killerId, weaponType);
    }
    if (weaponType == WeaponType::Kick) return knockDown();
    if (static_cast<float>(cost) > static_cast<float>(maxHealth) * 0.5f) stagger();
}

// A changed master could let no monster die. A new one may have missed some hits.
void MonsterScript::watchMaster() {
    constexpr int enough = 3;    // times its health
    const Ref<NetworkPlayer> master = view()->player();
    if (std::exchange(master_, master) != master) suffered_ = 0;
    if (suffered_ > enough * maxHealth && Tess::BCS) Tess::BCS->object().send("MonsterOutlivesHits");
}

void MonsterScript::stagger() {
    constexpr float lasts = 3;    // seconds
    if (anim->getBool("Wall")) return;
    anim->setTrigger("Hit");
    nextMoveTime = gameTime() + lasts;
}

// Death

void MonsterScript::Die(int killer, int16_t weaponType) {
    if (createdFromRespawnNum != -1 && Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->MonsterDead(createdFromRespawnNum);
    view()->call("_Die", To::all, killer, pointsForKillMe, static_cast<int>(weaponType));
    if (Tess::BCS) Tess::BCS->drop(transform().position());
}

void MonsterScript::_Die(int killer, int points, int weaponType, const CallInfo& info) {
    constexpr float remains = 2, returns = 3;    // seconds
    if (dead) return;
    dead = true;
    diedAt_ = gameTime();
    agent->setEnabled(false);
    reward(killer, std::clamp(points, 0, pointsForKillMe), info);
    if (deadSound) Tess::PlayClipAtPoint(deadSound, transform().position(), 1, randomFloat(0.9f, 1.1f));
    leaveBody(killer, weaponType);
    health = 0;
    show(false);
    if (Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative) Tess::BCS->object().send("MonsterDead");
    // Every client waits; the one that is the master by then respawns the monster.
    if (rules().traits().monstersReturn)
        invoke("Respawn", returns);
    else
        invokeRepeating("networkDestroy", remains, remains);    // until there is a master who does it
}

// The killer gets all points, and each helper a share by his damage.
void MonsterScript::reward(int killerId, int points, const CallInfo& info) {
    if (!Tess::BCS) return;
    const Ref<PlayerScript> killer = PlayerScript::FromId(killerId), own = Tess::BCS->ps;
    if (killer) killer->wounds->YouKilledMonster(*this, points);
    if (killer && rules().traits().hasMonsters) {    // the players' table ranks monster kills
        const int infected = Tess::BCS->gameMode == GameMode::cooperative ? 1 : 0;
        ++killer->frags;
        killer->Infected += infected;
        Tess::BCS->recount.note(info.sender ? info.sender->number() : 0, killerId, {.kills = 1, .infected = infected});
    }
    if (!own) return;
    if (killer == own) {
        Tess::BCS->bonusCounters.add(BonusVariableType::zombieKill);
        if (monsterNum == demon) Tess::BCS->bonusCounters.add(BonusVariableType::demonKilled);
    } else {
        points = monsters::pointsForShare(_localDamage, maxHealth, points);
        if (points > 0) own->wounds->YouKilledMonster(*this, points);
    }
    if (points > 0) Tess::BCS->ShowText(transform().position() + up * 2.f, '+' + std::to_string(points));
}

// The body falls in the direction of the shot.
void MonsterScript::leaveBody(int killerId, int weaponType) {
    if (tearsApart(weaponType) && lastLeft_ <= bursts && !isBloodless()) {
        if (Tess::ASS3 && Tess::ASS3->bloodGibs) copy(Tess::ASS3->bloodGibs, transform().position());
        return;
    }
    if (!ragdoll) return;
    Object& corpse = corpseOf(ragdoll, *this, get<BodyRenderer>()->bones());
    if (lastArea_ == HitArea::head && !isBloodless()) loseHead(corpse);
    if (lastArea_ == HitArea::left && randomInt(0, 2) == 1) loseHand(corpse, "Rig L UpperArm");
    if (lastArea_ == HitArea::right && randomInt(0, 2) == 1) loseHand(corpse, "Rig R UpperArm");
    const Ref<PlayerScript> killer = PlayerScript::FromId(killerId);
    topple(corpse, killer ? killer->transform().position() : std::optional<Vector3>());
}

void MonsterScript::loseHand(Object& corpse, const char* arm) {
    const Ref<Object> bone = looseHand ? corpse.findBelow(arm) : nullptr;
    if (!bone) return;
    copy(looseHand, bone->transform().position(), bone->transform().rotation());
    if (!isBloodless() && Tess::ASS3 && Tess::ASS3->bloodSplash) copy(Tess::ASS3->bloodSplash, bone->transform().position());
    bone->transform().setLocalScale(Vector3(0.01f));
}

void MonsterScript::show(bool on) {
    collider->setEnabled(on);
    get<BodyRenderer>()->setEnabled(on);
    if (Ref<BlobShadow> shadow = get<BlobShadow>()) shadow->setEnabled(on);
    for (Object* part : object().children()) part->setActive(on);
}

// Respawn

void MonsterScript::Respawn() {
    if (!runsHere()) return;
    transform().setPosition(nextPlace());
    view()->call("_respawn", To::all);
}

void MonsterScript::_respawn(const CallInfo&) {
    if (!dead || !rules().traits().monstersReturn) return;
    health = maxHealth;
    rise();
}

void MonsterScript::rise() {
    cancel("networkDestroy");
    dead = freezed = false;
    jumpedAt_ = gameTime();
    _localDamage = 0;
    suffered_ = 0;
    slowMoSpeedDelay = 0;
    monsterBhv = idle;
    hasNews_ = false;
    show(true);
}

// Frozen

// Frozen by an avatar with a freezing weapon, or by a trap.
void MonsterScript::Freeze(const Asset<FreezeStruct>& freeze) { view()->call("_Freeze", To::all, freeze->freezeTime); }

void MonsterScript::_Freeze(float seconds, const CallInfo& info) {
    if (dead || !(seconds > 0) || !Conduct::mayFreeze(*this, seconds, info)) return;
    freezed = true;
    cancel("UnFreeze");    // of an earlier freeze
    invoke("UnFreeze", std::min(seconds, longestFreeze));
}

void MonsterScript::UnFreeze() {
    if (runsHere()) view()->call("_UnFreeze", To::all);
}
void MonsterScript::_UnFreeze(const CallInfo&) { freezed = false; }

// Knocked down

void MonsterScript::knockDown() {
    constexpr float lies = 2;    // seconds
    const Ref<Ragdoll> body = get<Ragdoll>();
    if (!body) return;
    anim->resetTrigger("IsAttack");
    body->setRagdolled(true);
    collider->setEnabled(false);
    freezed = true;
    invoke("GetUp", lies);
}

void MonsterScript::GetUp() {
    constexpr float dazed = 3.5f;    // seconds
    const Ref<Ragdoll> body = get<Ragdoll>();
    body->setRagdolled(false);
    invoke("GetUpEnd", body->blendTime + dazed);
}

void MonsterScript::GetUpEnd() {
    if (dead) return;
    freezed = false;
    collider->setEnabled(true);
}

}
