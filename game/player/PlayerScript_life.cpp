#include "engine/base/Random.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/DeadPawn.h"
#include "game/player/DressScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/ZoneCarrier.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

// What is left of it, and the next life.
namespace tess {

namespace {

constexpr float invulnerableSeconds = 3;
constexpr float usualRevivalTime = 5, revivalTimeOfVIP = 15;

}

float PlayerScript::revivalTime() const {
    const CharacterParamsObj* character = characterParams();
    float base = character ? character->revivalTime : usualRevivalTime;
    if (Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative)
        return Tess::GPS && Tess::GPS->isVIP() ? revivalTimeOfVIP : base;
    if (Tess::GPS && Tess::GPS->timeZombieResp >= 1) base = static_cast<float>(Tess::GPS->timeZombieResp);
    return base - base * characterConf[CardsParamObj::TypeBuffs::RespawnTime];
}

void PlayerScript::leaveCorpse(const PlayerScript* killer, bool headshot) {
    Object& corpse = corpseOf(ragdoll, *this, bones);
    if (Ref<DressScript> dress = corpse.get<DressScript>())
        dress->DressSkin(std::to_string(playerSkin) + ';' + std::to_string(wearer()) + ';' + playerClothes);
    if (headshot && !alphaZombie) loseHead(corpse);
    topple(corpse, killer ? killer->transform().position() : std::optional<Vector3>());
    corpse_ = corpse;
}

void PlayerScript::BecomeDead() {
    if (skin) skin->setEnabled(false);
    if (Ref<BlobShadow> shadow = get<BlobShadow>()) shadow->setEnabled(false);
    if (weaponObjHand) weaponObjHand->setActive(false);
    object().setLayer(GameLayer::Spectator);
    if (bones) bones->setActive(false);
}

void PlayerScript::RestoreHealth() {
    health = maxHealth;
    armor = maxArmor;
    if (Tess::GPS) Tess::GPS->printMessage(Localize::ps_health_and_armor_restored, {0, 1, 0, 1});
}

void PlayerScript::_SendHealth(int now, const CallInfo&) { health = now; }

void PlayerScript::AddInvulnerabilityTime() {
    invulnerabilityTime = gameTime() + invulnerableSeconds;
    SendChangeBossFlags(true, super);
    cancel("EndInvulnerability");
    invoke("EndInvulnerability", invulnerableSeconds);
}

void PlayerScript::endInvulnerability() { SendChangeBossFlags(false, super); }

// The next life

void PlayerScript::Respawn() {
    AddInvulnerabilityTime();
    const bool returnsWhereItDied = isZombie() && deadAlphaPos != Vector3(0) && deadAlphaPos.y > -100;
    view()->call("_Respawn", To::all, returnsWhereItDied ? deadAlphaPos : rules().placeFor(team).position);
}

void PlayerScript::SurvivalRespawn(Vector3 position) { view()->call("_Respawn", To::all, position); }

void PlayerScript::_Respawn(Vector3 position, const CallInfo&) {
    if (corpse_) destroy(corpse_);
    corpse_ = {};
    onlooker = escaped = dead = freezed = isHide = false;
    cancel("UnFreeze");
    health = maxHealth;
    damageTaken = 0;
    armor = maxArmor;
    slowMoveDelay = 0;
    moveDir = Vector3(0);
    transform().setPose(position, turnAt(position).value_or(transform().rotation()));
    rotationX = transform().angles().y;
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
}

void PlayerScript::clearPoison() {
    if (Ref<ZoneCarrier> carrier = get<ZoneCarrier>()) carrier->DestroyAttachedDangerZone(false);
}

void PlayerScript::Spawn() {
    lastUpdateTime = spawnTime = gameTime();
    if (controller) controller->setDetectsCollisions(true);
    if (!isOwn() && bones) bones->setActive(true);
    if (!isPlayedHere()) return;
    setAimMode(false);
    if (isOwn()) {
        if (Tess::BCS) Tess::BCS->ShowNames(false);
        if (!interSpectator) ToggleHud(true);
        if (Tess::BCS) Tess::BCS->bonusCounters.reset();
    }
    if (canRestoreInventory)
        _RestoreInventory(true, {});
    else
        fillQuickInventory();
    ChoseFirstAvailWeapon();
}

}
