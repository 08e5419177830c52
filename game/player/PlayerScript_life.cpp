#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/Claims.h"
#include "game/player/Conduct.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/player/ZoneCarrier.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/openTurn.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/world/bottom.h"

#include <algorithm>

// The end of a life, and the next one.
namespace tess {

namespace {

constexpr float usualRevivalTime = 5, longestOfVIP = 15;

}

float PlayerScript::revivalTime() const {
    const CharacterParamsObj* character = characterParams();
    float base = character ? character->revivalTime : usualRevivalTime;
    if (bot) return base;    // the server's time and the cards are for players
    if (Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative)
        return Tess::GPS && Tess::GPS->isVIP() ? std::min(base, longestOfVIP) : base;
    if (Tess::GPS && Tess::GPS->timeZombieResp >= 1) base = static_cast<float>(Tess::GPS->timeZombieResp);
    return base - base * characterConf[CardsParamObj::TypeBuffs::RespawnTime];
}

void PlayerScript::DamageOther(Pawn&) { wounds->hasHit(); }

void PlayerScript::endLife() {
    caught |= team == 1;
    claims->lifeEnded();
    wounds->forget();
    _touchWeapon = {};
    dead = true;
    looks->BecomeDead();
    ++deadTimes;
    deadTime = gameTime();
    nextRespawnTime = gameTime() + revivalTime();
    if (controller) controller->setDetectsCollisions(false);
}

// The next life

void PlayerScript::Respawn() {
    wounds->AddInvulnerabilityTime();
    const bool returnsWhereItDied = isZombie() && deadAlphaPos != Vector3(0) && deadAlphaPos.y > bottomOfTheWorld;
    view()->call("_Respawn", To::all, returnsWhereItDied ? deadAlphaPos : rules().placeFor(team).position);
}

void PlayerScript::SurvivalRespawn(Vector3 position) { view()->call("_Respawn", To::all, position); }

void PlayerScript::_Respawn(Vector3 position, const CallInfo& info) {
    // The master lets others begin where the map says, on their own side. Only the avatar's own client knows where it has died or was
    // saved.
    const bool isByMaster = realtime().room() && info.sender != view()->player();
    const std::vector<Ref<Object>> places = GameTypeControllerBase::spawnPlacesOf(team);
    const bool isForBirth = isBeside(position, places) || places.empty();
    if (!isOnMap(position) || (isByMaster && !isForBirth)) throw std::invalid_argument("a place where no life begins");
    if (!(isByMaster ? rules().masterBeginsLives() : claims->mayLive())) return;
    constexpr float onItsWay = 10;    // seconds
    const bool hasJustDied = dead && gameTime() < deadTime + onItsWay;
    beginLife(position);
    // Some members may hear of the death only now, and take it for the end of this life.
    if (isByMaster && hasJustDied && runsHere()) view()->call("_Respawn", To::others, position);
}

void PlayerScript::beginLife(Vector3 position) {
    claims->lifeBegan();
    looks->removeCorpse();
    onlooker = escaped = dead = freezed = isHide = false;
    cancel("UnFreeze");
    health = maxHealth;
    wounds->forget();
    armor = maxArmor;
    slowMoveDelay = 0;
    moveDir = Vector3(0);
    transform().setPose(position, openTurn(position, turnAt(position).value_or(transform().rotation())));
    rotationX = transform().angles().y;
    rotationY = 0;
    correctPlayerPos = position;
    correctPlayerRot = transform().rotation();
    object().setLayer(isOwn() ? GameLayer::ThisPlayer : GameLayer::Player);
    SetView(!isOwn());
    if (isOwn() && Tess::BCS) {
        Tess::BCS->ps = *this;
        Tess::BCS->object().send("PlayerRespawn");
    }
    interSpectator = false;
    if (runsHere() && !isZombie()) clearPoison();
    Spawn();
    if (const Ref<Conduct> conduct = get<Conduct>()) conduct->wasMoved();
}

void PlayerScript::clearPoison() {
    if (Ref<ZoneCarrier> carrier = get<ZoneCarrier>()) carrier->DestroyAttachedDangerZone(false);
}

void PlayerScript::Spawn() {
    lastUpdateTime = spawnTime = gameTime();
    if (controller) controller->setDetectsCollisions(true);
    if (!isOwn() && looks->bones) looks->bones->setActive(true);
    if (!isPlayedHere()) return renewItems();    // so that this client can count them
    setAimMode(false);
    if (isOwn()) {
        if (Tess::BCS) Tess::BCS->ShowNames(false);
        if (!interSpectator) tellBattle(&BattleListener::fightShown, true);
        if (Tess::BCS) Tess::BCS->bonusCounters.reset();
    }
    if (canRestoreInventory) {
        _RestoreInventory(true, {});
    } else {
        ClearSpec();
        renewItems();
        fillQuickInventory();
    }
    ChoseFirstAvailWeapon();
}

}
