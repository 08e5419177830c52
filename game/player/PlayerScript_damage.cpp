#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/CardsReader.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/WeaponScript.h"

#include <algorithm>

// Hits, and what they end in. The shooter's client finds the hit, the victim's decides what it costs, everybody sees both.
namespace tess {

namespace {

using Kind = CardsParamObj::TypeBuffs;
constexpr size_t lastBreath = 2;    // of the sounds of zombies
constexpr int pointsForReport = 10;

// The corner of the map and the cell in it, for the mark that shows where a hit came from.
int16_t packed(Vector3 position) {
    const int x = std::clamp(roundedToInt(position.x), 0, 255), z = std::clamp(roundedToInt(position.z), 0, 255);
    return static_cast<int16_t>(x | z << 8);
}
Vector3 unpacked(int16_t code) { return {code & 255, 0, code >> 8 & 255}; }

// What one can live through, as the others see it: someone who takes more is reported dead.
int mostSurvivable(int team, bool isBoss) {
    if (team == 1) return isBoss ? 15000 : 600;
    if (team == 0) return isBoss ? 80000 : 5000;
    return 1000;
}

}

// Where it was hit, as a rule on the shooter's client.
void PlayerScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    const bool isByWorld = hit->weaponType == WeaponType::Air || hit->weaponType == WeaponType::Gravity;
    if (!isByWorld && isProtected()) return;
    if (!isByWorld) PlayerBlood(hit->damagePos, hit->damageDir, hit->weaponType);
    if (hit->damage == 0 || dead || rules().spares(*hit, onlineId, team)) return;
    Ref<PlayerScript> killer = FromId(hit->id_killer);
    if (killer && killer->isOwn()) killer->DamageOther(*this);
    if (isOwn() && Tess::ASS4 && !Tess::ASS4->painSounds.empty())
        Tess::PlayClipAtPoint(Tess::ASS4->painSounds.front(), transform().position(), 1, 1);
    if (Tess::BCS && !Tess::BCS->IsNormPing(static_cast<float>(realtime().roundTrip()))) Tess::BCS->LaggerInfo();
    Vector3 from = killer ? killer->transform().position() : hit->attacker ? hit->attacker->transform().position() : zero;
    float height = hit->damagePos.y - transform().position().y;
    view()->call("_ApplyDamage", To::all, hit->damage, hit->id_killer, hit->weaponType, packed(from), packed(hit->damagePos),
                 static_cast<int16_t>(std::clamp(height * 100, -32768.f, 32767.f)));
}

bool PlayerScript::isNewborn() const { return Tess::BCS && spawnTime + Tess::BCS->damegeDelay > gameTime(); }

void PlayerScript::DamageOther(Pawn&) {
    if (!Tess::BCS) return;
    tellBattle(&BattleListener::hasHit);
    if (!Tess::ASS4 || !Tess::ASS4->damageSound) return;
    playToItself(Tess::ASS4->damageSound);
}

void PlayerScript::playToItself(const Asset<AudioClip>& sound) {
    if (!damageSource_) {
        damageSource_ = object().add<AudioSource>();
        damageSource_->spatial = false;
    }
    damageSource_->play(sound);
}

// The sender has asked the rules, too, but he may be anybody.
bool PlayerScript::isSparedBy(const PlayerScript& killer) const {
    DamageMessage hit;
    hit.id_killer = killer.onlineId;
    hit.team = killer.team;
    return rules().spares(hit, onlineId, team);
}

// The head is lower while it crouches.
bool PlayerScript::isOnHead(float height) const {
    constexpr float hat = 0.1f;
    float standing = height * config().height / getHeight();
    return standing > config().headHeight && standing < config().height + hat;
}

void PlayerScript::_ApplyDamage(int16_t damage, int killerId, int16_t weaponType, int16_t from, int16_t, int16_t hitHeight,
                                const CallInfo& info) {
    if (dead || invulnerabilityTime > gameTime()) return;
    Ref<PlayerScript> killer = FromId(killerId);
    const Attack attack{damage, killerId, weaponType};
    if (!mayHurt(*this, attack, info) || (killer && isSparedBy(*killer))) return;
    if (killer && killer->runsHere()) killer->dealt_ += std::max<int>(damage, 0);
    if (killer && isPlayedHere()) killer->GiveDamagem(damage);
    // The dead hurt by the gas and the poison that they have left, which the victim's own client finds out about.
    if (killer && killer->dead && info.sender != view()->player()) return;
    if (killer) hurtBy_.insert(killerId);

    const float height = static_cast<float>(hitHeight) / 100;
    const bool headshot = killer && isOnHead(height);
    const int16_t taken = damageOf(attack, killer, headshot);
    if (isZombie() || bot) stagger(damage);
    // Monsters hurt one again and again in the same life, and each pause heals him: that is no proof of a cheat.
    if (killerId > 0 && killerId != onlineId && !isProtected()) damageTaken += taken;
    if (isPlayedHere()) {
        if (isOwn() && Tess::BCS && from != 0) {
            const Vector3 source = unpacked(from);
            tellBattle(&BattleListener::wasHit, Vector3(source.x, height + transform().position().y, source.z));
        }
        suffer(attack, taken, headshot);
    } else if (damageTaken > mostSurvivable(team, super)) {
        Die(killerId, pointsForReport, headshot, weaponType, taken);
    }
}

// What the victim's cards leave of it.
int16_t PlayerScript::damageOf(const Attack& attack, const Ref<PlayerScript>& killer, bool headshot) const {
    const bool isBlast = attack.weaponType == WeaponType::Grenade || attack.weaponType == WeaponType::LandMine;
    const Kind protection = headshot ? Kind::HeadProtection : isBlast ? Kind::GrenadeProtection : Kind::BodyProtection;
    const bool isOwnFault = attack.isByNobody() || attack.killer == onlineId;    // or the world's, which has no limit
    const std::optional<int> most = isOwnFault ? std::optional<int>() : mostDamageOf(attack, killer);
    return ballistics::damageTaken(attack.damage, most, headshot, characterConf[protection]);
}

// Hard hits slow zombies and bots down.
void PlayerScript::stagger(int damage) {
    const PlayerConfig& slowed = zombieConfig ? *zombieConfig : config();
    if (damage <= slowed.blockControlsMinDamage) return;
    const auto event = static_cast<size_t>(std::max(rules().eventNum(), 0));
    const int ofServer = Tess::GPS && event < Tess::GPS->slowMoTime.size() ? Tess::GPS->slowMoTime[event] : 0;
    const float longest = ofServer >= 1 ? static_cast<float>(ofServer) : slowed.maxTimeSlowMo;
    slowMoveDelay = gameTime() + std::min(longest, slowed.blockControlsPerHitpoint * static_cast<float>(damage));
}

void PlayerScript::suffer(const Attack& attack, int16_t taken, bool headshot) {
    if (isNewborn() && attack.weaponType != WeaponType::Gravity) return;
    health = std::max(0, health - taken);
    painAlpha = std::min(painAlpha + static_cast<float>(taken) * 0.02f, 1.f);
    if (health == 0) useLastChance();
    if (int percent = health / std::max(1, maxHealth / 100); percent != std::exchange(oldcell, percent)) SynhronizePlayer();
    if (health > 0) return;
    painAlpha = std::min(painAlpha + static_cast<float>(taken) * 0.05f, 1.f);
    Die(attack.killer, 0, headshot, attack.weaponType, taken);
}

// Cards that work by themselves may bring health back at once.
void PlayerScript::useLastChance() {
    for (const Slot& slot : slots) {
        for (const auto* effect : slot.autoEffects) startRoutine(CardsReader::ActiveSkill(effect, slot, *this));
    }
}

void PlayerScript::GiveDamagem(int damage) {
    if (Ref<NetworkPlayer> owner = view()->player()) view()->call("_GiveDamageRPC", owner, static_cast<int16_t>(damage));
}

// The victims' clients tell what has arrived; no more of it counts than this client has seen.
void PlayerScript::_GiveDamageRPC(int16_t damage, const CallInfo&) {
    if (damage <= 0 || damage > dealt_) return;
    dealt_ -= damage;
    GiveDamage += damage;
}

// Death

void PlayerScript::Die(int killer, int pointsForIt, bool headshot, int16_t weaponType, int16_t damage) {
    if (isOwn() || bot) deadAlphaPos = transform().position();
    if (isOwn() && playerConfig)
        cameraComp->object().send("SetPosition", playerConfig->thirdPersonOffset);    // sees himself fall
    if (isOwn() && Tess::ASS4 && Tess::ASS4->zombieSounds.size() > lastBreath)
        playToItself(Tess::ASS4->zombieSounds[lastBreath]);
    view()->call("_Die", To::all, killer, pointsForIt, headshot, weaponType, damage);
}

// The owner's word counts at once. That of others counts when half of the room says so, and only where this client itself has
// seen more damage than one survives.
bool PlayerScript::passesVote(const CallInfo& info) {
    if (!realtime().room() || (info.sender && info.sender == view()->player())) return true;
    if (!info.sender || damageTaken <= mostSurvivable(team, super)) return false;
    TakenDamageList.insert(info.sender->number());
    if (TakenDamageList.size() * 2 < realtime().players().size()) return false;
    logInfo("Players voted to die");
    return true;
}

void PlayerScript::_Die(int killerId, int pointsForIt, bool headshot, int16_t weaponType, int16_t damage,
                        const CallInfo& info) {
    if (dead || !passesVote(info)) return;
    TakenDamageList.clear();
    damageTaken = 0;
    caught |= team == 1;
    const int heldWeapon = currentWeapon;
    setAimMode(false);
    ChangeWeapon(-1, -2);
    // Only who has hit this avatar in its present life can have killed it.
    Ref<PlayerScript> killer = killerId == onlineId || hurtBy_.contains(killerId) ? FromId(killerId) : nullptr;
    hurtBy_.clear();
    if (eyes) eyes->showCatcher(killer && killer->isZombie() ? killer : nullptr);
    if (damage > 0 && ragdoll) leaveCorpse(killer != *this ? killer.get() : nullptr, headshot);
    dead = true;
    BecomeDead();
    ++deadTimes;
    deadTime = gameTime();
    nextRespawnTime = gameTime() + revivalTime();
    if (controller) controller->setDetectsCollisions(false);

    const Ref<PlayerScript> winner = killer != *this ? killer : nullptr;
    if (winner) {
        winner->YouKilledPlayerFull(killerId, onlineId, weaponType, pointsForIt, headshot);
        if (winner->team != team) pointFor_ = winner->team;
        if (runsHere() && winner->team != team) rules().TeamKillOther(winner->team, 1);
    }
    if (Tess::BCS) {
        if (damage == 0)
            Tess::BCS->ShowFrag({}, *this, -10);
        else if (killerId <= 0 || killerId == onlineId)
            Tess::BCS->ShowFrag(killerId == onlineId ? *this : Ref<PlayerScript>(), *this, killerId < 0 ? -4 : -1);
        else
            Tess::BCS->ShowFrag(killer, *this, weaponType);
    }
    if (isOwn())
        endOwnLife(winner, heldWeapon != -1);
    else
        ShowName(false);
}

bool PlayerScript::givePoint(int team) {
    if (pointFor_ != team) return false;
    pointFor_.reset();
    return true;
}

void PlayerScript::endOwnLife(const Ref<PlayerScript>& killer, bool wasArmed) {
    ToggleHud(false);
    eyes->stopFollowing();
    _weaponPickup.clear();
    _touchWeapon = {};
    if (Tess::IS && Tess::GPS) Tess::IS->resetInventory();
    if (killer) {
        rotationX = yawOf(killer->transform().position() - transform().position());
        transform().setLocalAngles({0, rotationX, 0});
    }
    if (!Tess::BCS) return;
    if (wasArmed) rules().DropStuff(*this, {});
    if (Tess::BCS->gameMode != GameMode::cooperative) {
        CardsReader::AddPoisonZone(*this);
        for (const Ref<Object>& item : world().tagged("ThisPlayerItem")) item->send("OwnerIsDead");
    }
    Tess::BCS->ShowNames(true);
    Tess::BCS->object().send("PlayerDie");
}

void PlayerScript::YouKilledPlayerFull(int, int victimId, int16_t weaponType, int, bool headshot) {
    ++frags;
    if (!Tess::BCS) return;
    Tess::BCS->object().send("KilledPlayer");
    Ref<PlayerScript> victim = FromId(victimId);
    if (isZombie()) {
        DieInChest |= victim && victim->isHide;
        ++Infected;
        ++infection;
    }
    if (!isOwn()) return;
    tellBattle(&BattleListener::hasKilled, victim, weaponType, headshot);
    if (victim && victim->isZombie()) ++KillZombi;
    if (Tess::IS) Tess::BCS->bonusCounters.addKill(weaponType, headshot);
    SynhronizePlayer();
}

void PlayerScript::YouKilledMonster(const Ref<Pawn>& monster, int pointsForIt) {
    points += pointsForIt;
    if (!Tess::BCS) return;
    Tess::BCS->object().send("KilledMonster", Ref<PlayerScript>(*this));
    if (!isOwn()) return;
    Tess::BCS->object().send("MonsterDeadByMe", monster);
    tellBattle(&BattleListener::hasKilledMonster, monster);
}

}
