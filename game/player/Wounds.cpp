#include "game/player/Wounds.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/CardsReader.h"
#include "game/player/Claims.h"
#include "game/player/Conduct.h"
#include "game/player/Looks.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/player/places.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/attacks.h"

#include <algorithm>

namespace tess {

namespace {

using Kind = CardsParamObj::TypeBuffs;
constexpr size_t lastBreath = 2;    // index in the sounds of zombies
constexpr int pointsForReport = 10;
constexpr float invulnerableSeconds = 3;

// A whole metre of x and of z in a byte each, for the mark that shows where a hit came from.
int16_t packed(Vector3 position) {
    const int x = std::clamp(roundedToInt(position.x), 0, 255), z = std::clamp(roundedToInt(position.z), 0, 255);
    return static_cast<int16_t>(x | z << 8);
}
Vector3 unpacked(int16_t code) { return {code & 255, 0, code >> 8 & 255}; }

// The most damage that an avatar can survive in one life. Clients that have seen more vote for its death.
int mostSurvivable(const PlayerScript& avatar) {
    if (avatar.isZombie()) return avatar.super ? 80000 : 5000;
    const bool hasSide = avatar.team == 0 || avatar.team == 1;
    return !hasSide ? 1000 : avatar.super ? 15000 : 600;
}

// Monsters and bots go on while the player reads his results.
bool isBattleOver() { return Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::end; }

}

void Wounds::describe(Describe<Wounds>& wounds) {
    wounds.method("ApplyDamage", &Wounds::ApplyDamage)
        .method("Die", &Wounds::Die)
        .method("isProtected", &Wounds::isProtected)
        .method("EndInvulnerability", &Wounds::endInvulnerability)
        .remoteForAll("_ApplyDamage", &Wounds::_ApplyDamage, From::anyone)
        .remoteForAll("_Die", &Wounds::_Die, From::anyone)
        .remote("_SendHealth", &Wounds::_SendHealth)
        .remote("_GiveDamageRPC", &Wounds::_GiveDamageRPC, From::anyone);
}

void Wounds::created() {
    avatar_ = get<PlayerScript>();
    const Ref<NetworkView> view = get<NetworkView>();
    hasSeenLife_ = !view || !view->wasHereFirst();
}

void Wounds::update() {
    painAlpha = std::max(0.f, painAlpha - 0.2f * frameTime());
    if (std::exchange(wasProtected_, isProtected()) != isProtected()) avatar_->looks->showOutline();
    regenerate();
    if (avatar_->isPlayedHere() || !mustBeDead())
        overdueSince_ = gameTime();
    else
        voteForDeath();
}

// Hits

void Wounds::ApplyDamage(const Asset<DamageMessage>& hit) {
    const bool isByWorld = hit->weaponType == WeaponType::Air || hit->weaponType == WeaponType::Gravity;
    if (isBattleOver() || (!isByWorld && avatar_->claims->isShielded())) return;
    if (!isByWorld) avatar_->PlayerBlood(hit->damagePos, hit->damageDir, hit->weaponType);
    if (hit->damage == 0 || avatar_->dead || rules().spares(*hit, avatar_->onlineId, avatar_->team)) return;
    Ref<PlayerScript> killer = PlayerScript::FromId(hit->id_killer);
    if (killer && killer->isOwn() && !isProtected()) killer->DamageOther(*avatar_);
    if (avatar_->isOwn() && Tess::ASS4 && !Tess::ASS4->painSounds.empty())
        Tess::PlayClipAtPoint(Tess::ASS4->painSounds.front(), transform().position(), 1, 1);
    if (Tess::BCS && !Tess::BCS->IsNormPing(static_cast<float>(realtime().roundTrip()))) Tess::BCS->LaggerInfo();
    Vector3 from = killer ? killer->transform().position() : hit->attacker ? hit->attacker->transform().position() : zero;
    float height = hit->damagePos.y - transform().position().y;
    avatar_->view()->call("_ApplyDamage", To::all, hit->damage, hit->id_killer, hit->weaponType, packed(from),
                          packed(hit->damagePos), static_cast<int16_t>(std::clamp(height * 100, -32768.f, 32767.f)));
}

bool Wounds::isNewborn() const { return Tess::BCS && avatar_->spawnTime + Tess::BCS->damegeDelay > gameTime(); }

bool Wounds::isProtected() const { return avatar_->claims->isShielded() || isNewborn(); }

void Wounds::hasHit() {
    if (!Tess::BCS) return;
    tellBattle(&BattleListener::hasHit);
    if (Tess::ASS4 && Tess::ASS4->damageSound) playToItself(Tess::ASS4->damageSound);
}

void Wounds::playToItself(const Asset<AudioClip>& sound) {
    if (!damageSource_) {
        damageSource_ = object().add<AudioSource>();
        damageSource_->spatial = false;
    }
    damageSource_->play(sound);
}

// The sender's client has asked the rules already, but its program may be a changed one. A device spares those whom its placer spares.
bool Wounds::isSparedBy(int killer) const {
    const Ref<NetworkView> view = realtime().view(idOfKiller(killer));
    const Ref<PlayerScript> avatar = view ? view->get<PlayerScript>() : nullptr;
    const Ref<PlacedDevice> device = view ? view->get<PlacedDevice>() : nullptr;
    if (!avatar && !device) return false;
    DamageMessage hit;
    hit.id_killer = avatar ? avatar->onlineId : device->playerId;
    hit.team = avatar ? avatar->team : device->team;
    return rules().spares(hit, avatar_->onlineId, avatar_->team);
}

// The head of a crouching avatar is lower.
bool Wounds::isOnHead(float height) const {
    constexpr float hat = 0.1f;
    const PlayerConfig& body = avatar_->config();
    const float standing = height * body.height / avatar_->getHeight();
    return standing > body.headHeight && standing < body.height + hat;
}

void Wounds::_ApplyDamage(int16_t damage, int killerId, int16_t weaponType, int16_t from, int16_t, int16_t hitHeight,
                          const CallInfo& info) {
    PlayerScript& avatar = *avatar_;
    if (avatar.dead || invulnerabilityTime > gameTime() || (avatar.isPlayedHere() && isBattleOver())) return;
    Ref<PlayerScript> killer = PlayerScript::FromId(killerId);
    const Attack attack{damage, killerId, weaponType};
    if (!mayHurt(avatar, attack, info) || isSparedBy(killerId)) return;
    const Ref<Conduct> conduct = get<Conduct>();
    const bool canBe = !conduct || conduct->canBe(attack, info);
    if (!canBe && avatar.isPlayedHere()) return;
    if (killer && killer->runsHere())
        killer->wounds->dealt_ += std::max<int>(damage, 0);
    else if (killer && canBe)
        killer->GiveDamage += std::clamp<int>(damage, 0, mostDamageOf(attack, killer));
    if (killer && avatar.isPlayedHere()) killer->wounds->GiveDamagem(damage);
    // A dead killer can only hurt through gas or poison that he left behind. The victim's own client alone may report that.
    if (killer && killer->dead && info.sender != avatar.view()->player()) return;
    if (killer) hurtBy_.insert(killerId);

    const float height = static_cast<float>(hitHeight) / 100;
    const bool headshot = killer && isOnHead(height);
    const int16_t taken = damageOf(attack, killer, headshot);
    if (avatar.isZombie() || avatar.bot) stagger(damage);
    // Monsters' hits are no evidence: between waves players are healed, so they honestly take more than one life's health.
    if (killerId > 0 && killerId != avatar.onlineId && !isProtected() && canBe) evidence_.hit(taken);
    if (avatar.isPlayedHere()) {
        if (avatar.isOwn() && Tess::BCS && from != 0) {
            const Vector3 source = unpacked(from);
            tellBattle(&BattleListener::wasHit, Vector3(source.x, height + transform().position().y, source.z));
        }
        suffer(attack, taken, headshot);
    } else {
        lastHit_ = {killerId, headshot, weaponType, taken};
    }
}

// The damage of a hit that the victim's cards let through.
int16_t Wounds::damageOf(const Attack& attack, const Ref<PlayerScript>& killer, bool headshot) const {
    const bool isBlast = attack.weaponType == WeaponType::Grenade || attack.weaponType == WeaponType::LandMine;
    const Kind protection = headshot ? Kind::HeadProtection : isBlast ? Kind::GrenadeProtection : Kind::BodyProtection;
    // Damage by the avatar itself or by the world, as in a fall, has no limit.
    const bool isLimited = !attack.isByNobody() && attack.killer != avatar_->onlineId;
    const std::optional<int> most = isLimited ? mostDamageOf(attack, killer) : std::optional<int>();
    return ballistics::damageTaken(attack.damage, most, headshot, avatar_->characterConf[protection]);
}

// Hard hits slow zombies and bots down.
void Wounds::stagger(int damage) {
    const PlayerConfig& slowed = avatar_->zombieConfig ? *avatar_->zombieConfig : avatar_->config();
    if (damage <= slowed.blockControlsMinDamage) return;
    const auto event = static_cast<size_t>(std::max(rules().eventNum(), 0));
    const int ofServer = Tess::GPS && event < Tess::GPS->slowMoTime.size() ? Tess::GPS->slowMoTime[event] : 0;
    const float longest = ofServer >= 1 ? static_cast<float>(ofServer) : slowed.maxTimeSlowMo;
    avatar_->slowDown(std::min(longest, slowed.blockControlsPerHitpoint * static_cast<float>(damage)));
}

void Wounds::suffer(const Attack& attack, int16_t taken, bool headshot) {
    int& health = avatar_->health;
    if (isNewborn() && attack.weaponType != WeaponType::Gravity) return;
    health = std::max(0, health - taken);
    painAlpha = std::min(painAlpha + static_cast<float>(taken) * 0.02f, 1.f);
    if (health == 0) useLastChance();
    const int percent = health / std::max(1, avatar_->maxHealth / 100);
    if (percent != std::exchange(oldcell, percent)) avatar_->SynhronizePlayer();
    if (health > 0) return;
    painAlpha = std::min(painAlpha + static_cast<float>(taken) * 0.05f, 1.f);
    Die(attack.killer, 0, headshot, attack.weaponType, taken);
}

// Runs the cards that work by themselves; they may heal the avatar before it dies.
void Wounds::useLastChance() {
    for (const Slot& slot : avatar_->slots) {
        for (const auto* effect : slot.autoEffects) startRoutine(CardsReader::ActiveSkill(effect, slot, *avatar_));
    }
}

// Healing

void Wounds::regenerate() {
    constexpr float pauseOfBots = 0.15f;    // seconds for a point of health
    PlayerScript& avatar = *avatar_;
    if (avatar.dead || !avatar.isZombie() || nextTimeRegen > gameTime() || avatar.health >= avatar.maxHealth) return;
    const float pause = Tess::GPS && Tess::GPS->regeneration > 0 ? Tess::GPS->regeneration : avatar.config().deltaTimeRegen;
    nextTimeRegen = gameTime() + (avatar.bot ? pauseOfBots : pause);
    avatar.AddHealth(1, 0);
}

void Wounds::toldHealth() {
    if (avatar_->runsHere()) return;
    const int survivable = mostSurvivable(*avatar_);
    const int now = std::clamp(avatar_->health, 0, survivable), full = std::clamp(avatar_->maxHealth, 0, survivable);
    evidence_.told(std::max(0, full - now), gameTime());
}

void Wounds::_SendHealth(int now, const CallInfo&) { avatar_->health = now; }

void Wounds::AddInvulnerabilityTime() {
    invulnerabilityTime = gameTime() + invulnerableSeconds;
    avatar_->SendChangeBossFlags(true, avatar_->super);
    cancel("EndInvulnerability");
    invoke("EndInvulnerability", invulnerableSeconds);
}

void Wounds::endInvulnerability() {
    invulnerabilityTime = 0;
    avatar_->SendChangeBossFlags(false, avatar_->super);
}

// Death

void Wounds::Die(int killer, int pointsForIt, bool headshot, int16_t weaponType, int16_t damage) {
    if (avatar_->isOwn() || avatar_->bot) avatar_->deadAlphaPos = transform().position();
    if (avatar_->isOwn() && avatar_->playerConfig)    // shows the player his own fall
        avatar_->cameraComp->object().send("SetPosition", avatar_->playerConfig->thirdPersonOffset);
    if (avatar_->isOwn() && Tess::ASS4 && Tess::ASS4->zombieSounds.size() > lastBreath)
        playToItself(Tess::ASS4->zombieSounds[lastBreath]);
    avatar_->view()->call("_Die", To::all, killer, pointsForIt, headshot, weaponType, damage);
}

void Wounds::forget() {
    const bool isHuman = !avatar_->isZombie() && !avatar_->super;
    evidence_ = Evidence(isHuman ? Healing::ofPeople() : Healing::ofZombies(mostSurvivable(*avatar_)));
    TakenDamageList.clear();
}

// The owner's report of a death counts at once. Others' reports count when most of them have sent one: all clients, the
// owner's included, hear the same reports in the same order. One member alone isn't believed without evidence.
bool Wounds::passesVote(const CallInfo& info) {
    if (!info.sender) return false;
    // A member who joins again has another number, so the votes of those who have left don't count.
    std::erase_if(TakenDamageList, [](int number) { return !realtime().room()->player(number); });
    TakenDamageList.insert(info.sender->number());
    const size_t others = realtime().players().size() - 1;
    if (TakenDamageList.size() * 2 <= others) return false;
    if (others < 2 ? !mustBeDead() : !mayBeDead()) return false;
    logInfo("Players voted to die");
    return true;
}

// No life lasts for so much damage, and a round couldn't end while an avatar out of reach lives.
bool Wounds::mustBeDead() const {
    const Ref<Conduct> conduct = get<Conduct>();
    return !avatar_->dead && (hasTakenTooMuch() || (conduct && conduct->isOutOfReach()));
}

bool Wounds::hasTakenTooMuch() const { return evidence_.damage() > mostSurvivable(*avatar_); }

// Several accounts of one person could outvote the others. So a client believes the vote only if it has seen half of the
// evidence, or if its own avatar is stuck where nobody can stay. A client that has just come hasn't seen all hits.
bool Wounds::mayBeDead() const {
    constexpr double longerThanFalls = 5;    // seconds
    const Vector3 place = transform().position();
    const Ref<Conduct> conduct = avatar_->runsHere() ? get<Conduct>() : nullptr;
    const bool isStuck = conduct && conduct->hasStayed(place, 1, longerThanFalls) && !canStay(avatar_->object(), place);
    return mustBeDead() || isStuck || !hasSeenLife_ || 2 * evidence_.damage() > mostSurvivable(*avatar_);
}

// An honest avatar's death may still be on its way, with another killer. A stalled line delays it for longer.
void Wounds::voteForDeath() {
    constexpr float moment = 1, stall = 3;    // seconds
    const Ref<Conduct> conduct = get<Conduct>();
    const bool isLate = conduct && conduct->lateness() >= delays::usualPause;
    if (gameTime() < overdueSince_ + (isLate ? stall : moment)) return;
    overdueSince_ = gameTime();
    const Death death = hasTakenTooMuch() ? lastHit_ : Death{0, false, WeaponType::Gravity, 1};
    Die(death.killer, pointsForReport, death.headshot, death.weaponType, death.damage);
}

// A changed program may ignore the vote. Its avatar comes back on the other clients when the next life would have begun.
// Avatars that only watch, as between two rounds, begin their next life with a call.
void Wounds::toldAlive(Vector3 place) {
    if (avatar_->onlooker || gameTime() <= avatar_->nextRespawnTime) return;
    if (avatar_->claims->mayLive()) avatar_->beginLife(place);
}

// Only an avatar that has hit this one in its present life can have killed it. The victim's own client knows.
Ref<PlayerScript> Wounds::takeKiller(int id) {
    constexpr float moment = 2;    // seconds
    const bool isKnown = avatar_->runsHere() || hurtBy_.contains(id);
    const bool hasSeenLife = std::exchange(hasSeenLife_, true);
    hurtBy_.clear();
    const Ref<PlayerScript> killer = id == avatar_->onlineId ? nullptr : PlayerScript::FromId(id);
    if (isKnown || hasSeenLife || !killer) return isKnown ? killer : nullptr;
    // A client that has just come may have missed the hit. The others know.
    if (Tess::BCS && !Tess::BCS->isInvoking("AskForRecords")) Tess::BCS->invoke("AskForRecords", moment);
    return {};
}

void Wounds::_Die(int killerId, int, bool headshot, int16_t weaponType, int16_t damage, const CallInfo& info) {
    PlayerScript& avatar = *avatar_;
    if (avatar.dead) return;
    const bool isByOwner = !realtime().room() || (info.sender && info.sender == avatar.view()->player());
    if (!isByOwner && !passesVote(info)) return;
    TakenDamageList.clear();
    // The owner's client repeats the death in its own name, so that it holds for members without the evidence, too.
    if (!isByOwner && avatar.runsHere()) return Die(killerId, 0, headshot, weaponType, damage);
    const bool wasArmed = avatar.currentWeapon != -1;
    const bool isSuicide = killerId == avatar.onlineId;
    const Ref<PlayerScript> killer = takeKiller(killerId);
    avatar.setAimMode(false);
    avatar.ChangeWeapon(-1, -2);
    if (damage > 0) avatar.looks->leaveCorpse(killer.get(), headshot);
    avatar.endLife();

    if (killer) {
        killer->wounds->YouKilledPlayerFull(avatar, weaponType, headshot);
        if (killer->team != avatar.team) rules().TeamKillOther(killer->team, 1);
    }
    if (Tess::BCS) {
        const int reporter = info.sender ? info.sender->number() : 0;
        Tess::BCS->recount.note(reporter, avatar.onlineId, {.deaths = 1});
        if (killer) Tess::BCS->recount.note(reporter, killerId, {.kills = 1, .infected = killer->isZombie()});
        if (damage == 0)
            Tess::BCS->ShowFrag({}, avatar, -10);
        else if (killerId <= 0 || isSuicide)
            Tess::BCS->ShowFrag(isSuicide ? avatar_ : Ref<PlayerScript>(), avatar, killerId < 0 ? -4 : -1);
        else
            Tess::BCS->ShowFrag(killer, avatar, weaponType);
    }
    if (avatar.isPlayedHere()) {
        lastDeath = {killerId, headshot, weaponType, damage};
        avatar.SynhronizePlayer();    // leaves with the call, so the count in the room says whether the others know of it
    }
    if (avatar.isOwn())
        endOwnLife(killer, wasArmed);
    else
        avatar.looks->ShowName(false);
}

void Wounds::tellLastDeath() {
    avatar_->view()->call("_Die", To::others, lastDeath.killer, 0, lastDeath.headshot, lastDeath.weaponType,
                          lastDeath.damage);
}

void Wounds::endOwnLife(const Ref<PlayerScript>& killer, bool wasArmed) {
    PlayerScript& avatar = *avatar_;
    tellBattle(&BattleListener::fightShown, false);
    if (avatar.eyes)
        avatar.eyes->showCatcher(killer && killer->isZombie() ? killer : nullptr);    // none before its first frame
    avatar._weaponPickup.clear();
    if (Tess::IS && Tess::GPS) Tess::IS->resetInventory();
    if (killer) {
        avatar.rotationX = yawOf(killer->transform().position() - transform().position());
        transform().setLocalAngles({0, avatar.rotationX, 0});
    }
    if (!Tess::BCS) return;
    if (wasArmed) rules().DropStuff(avatar, {});
    if (Tess::BCS->gameMode != GameMode::cooperative) {
        CardsReader::AddPoisonZone(avatar);
        for (const Ref<Object>& item : world().tagged("ThisPlayerItem")) item->send("OwnerIsDead");
    }
    Tess::BCS->ShowNames(true);
    Tess::BCS->object().send("PlayerDie");
}

// Credit for hits on others

void Wounds::GiveDamagem(int damage) {
    const Ref<NetworkView> view = avatar_->view();
    if (Ref<NetworkPlayer> owner = view->player()) view->call("_GiveDamageRPC", owner, static_cast<int16_t>(damage));
}

// The victims' clients confirm the damage that they took. Only as much counts as this client saw being dealt.
void Wounds::_GiveDamageRPC(int16_t damage, const CallInfo&) {
    if (damage <= 0 || damage > dealt_) return;
    dealt_ -= damage;
    avatar_->GiveDamage += damage;
}

void Wounds::YouKilledPlayerFull(PlayerScript& victim, int16_t weaponType, bool headshot) {
    PlayerScript& avatar = *avatar_;
    ++avatar.frags;
    if (!Tess::BCS) return;
    if (avatar.isZombie()) {
        avatar.DieInChest |= victim.isHide;
        ++avatar.Infected;
        ++avatar.infection;
    }
    if (avatar.isOwn()) {
        tellBattle(&BattleListener::hasKilled, Ref<PlayerScript>(victim), weaponType, headshot);
        if (victim.isZombie()) ++avatar.KillZombi;
        if (Tess::IS) Tess::BCS->bonusCounters.addKill(weaponType, headshot);
    }
    avatar.SynhronizePlayer();    // for bots, too: a disconnected client has missed the kill
}

void Wounds::YouKilledMonster(const Ref<Pawn>& monster, int pointsForIt) {
    avatar_->points += pointsForIt;
    if (!Tess::BCS) return;
    Tess::BCS->object().send("KilledMonster", avatar_);
    if (avatar_->isOwn()) tellBattle(&BattleListener::hasKilledMonster, monster);
}

}
