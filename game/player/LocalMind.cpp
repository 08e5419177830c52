#include "game/player/LocalMind.h"

#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/events.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/HidePlace.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/MapTrigger.h"

namespace tess {

namespace {

constexpr float usualSensitivity = 10;
constexpr float reachOfItems = 3, reachOfVehicles = 2;
constexpr LayerMask hidesTargets = GameLayerMask::solid | GameLayerMask::other_objects;
constexpr float targetHeight = 1;

bool isInMenu() { return Tess::OH && Tess::OH->isMenu(); }

}

void Mind::describe(Describe<Mind>&) {}
void LocalMind::describe(Describe<LocalMind>&) {}

void LocalMind::created() { avatar_ = get<PlayerScript>(); }

void LocalMind::think(Controls& controls) {
    static const Name fire1 = "Fire1", jump = "Jump", down = "Down";
    look(controls);
    const bool isPulled = TessInput::GetAxis(fire1) != 0 || (input::held(Key::B) && !ui::isTyping());
    // The trigger is still pulled when the bomb has been planted. The next weapon waits for its release.
    const bool hasPlanted = std::exchange(lastWeapon_, avatar_->currentWeapon) == ArmedPawn::bomb;
    waitsForRelease_ = isPulled && (waitsForRelease_ || (hasPlanted && avatar_->currentWeapon != ArmedPawn::bomb));
    controls.fire = isPulled && !waitsForRelease_;
    if (avatar_->dead) {
        controls.fireNow = TessInput::GetButtonDown(fire1);
        return;
    }
    if (Tess::BCS && Tess::BCS->isChatting) return;
    constexpr int seatKeys = 4;    // in a vehicle the first keys change the seat
    if (avatar_->isSeated) return chooseSlot(seatKeys);
    if (!avatar_->isHide) walk(controls);
    chooseWeapon();
    controls.fireNow = controls.fire && (TessInput::GetButtonDown(fire1) || input::pressed(Key::B));
    explainTrigger(isPulled, controls.sprint);
    controls.jump = TessInput::GetButton(jump);
    controls.down = TessInput::GetButton(down);
    controls.lookPlayers = TessInput::GetKey(Key::Z);
    if (TessInput::GetKeyDown(Key::E)) avatar_->PickupItemTrigger();
    autoAim(controls);

    if (avatar_->ShowFreeze() || avatar_->onlyMove || isInMenu()) return;
    use();
    if (TessInput::GetKeyDown(Key::R)) avatar_->ReloadGun();
    autoFire(controls);
}

void LocalMind::look(Controls& controls) {
    static const Name mouseX = "Mouse X", mouseY = "Mouse Y";
    const PlayerConfig& config = avatar_->config();
    const float zoom = avatar_->zoom_value / avatar_->fieldOfViewAim;    // a stronger scope moves the picture faster
    const float sensitivity =
        (Tess::GPS ? Tess::GPS->mouseSens : usualSensitivity) * (avatar_->aimMode() ? config.sensitivityAim * zoom : 1);
    controls.turn = Vector2(TessInput::GetAxis(mouseX), TessInput::GetAxis(mouseY) * config.sensitivityY) * sensitivity;
    if (input::mouseMotion() != Vector2(0) && input::mouseCaptured()) aimsByMouse_ = true;
    if (!input::touches().empty()) aimsByMouse_ = false;
}

// A sprinting avatar runs straight ahead and doesn't answer to its trigger. A new sprint takes the gun from its eye. Fingers
// sprint with the stick, which they can't let go of to shoot, so there the trigger and the sight end the sprint.
void LocalMind::walk(Controls& controls) {
    static const Name fire3 = "Fire3", horizontal = "Horizontal", vertical = "Vertical";
    constexpr float idle = 0.02f;
    controls.stick = {TessInput::GetAxis(horizontal), TessInput::GetAxis(vertical)};
    controls.forward = controls.stick.y > idle;
    controls.backward = controls.stick.y < -idle;
    const bool isHeld = TessInput::GetAxis(fire3) != 0, wantsSprint = isHeld || TessInput::isStickOverRim();
    if (wantsSprint && !wantedSprint_ && controls.forward) avatar_->setAimMode(false);
    wantedSprint_ = wantsSprint;
    const bool isFree = !controls.fire && !avatar_->aimsGun();
    controls.sprint = (isHeld || (wantsSprint && isFree)) && avatar_->canSprint();
    controls.fire &= !controls.sprint;
    controls.right = !controls.sprint && controls.stick.x > idle;
    controls.left = !controls.sprint && controls.stick.x < -idle;
}

// Tells a player who holds the trigger why his gun is silent.
void LocalMind::explainTrigger(bool isPulled, bool sprints) {
    constexpr float patience = 1, shownFor = 3, pause = 20;    // seconds
    const WeaponParamsObj* weapon = avatar_->currentWeaponParams();
    const bool isSingle = weapon && weapon->weaponFlags == WeaponFlags::NonAuto;
    if (!isPulled || (!sprints && !isSingle)) pulledSince_ = gameTime();
    if (gameTime() < std::max(pulledSince_ + patience, nextHint_)) return;
    nextHint_ = gameTime() + pause;
    tellBattle(&BattleListener::message,
               Localize::T(sprints ? "Let go of Shift to shoot" : "This gun shoots once for each press"), shownFor);
}

void LocalMind::chooseSlot(int first) {
    constexpr Key slotKeys[] = {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4,
                                Key::Digit5, Key::Digit6, Key::Q,      Key::Digit8};
    for (int slot = first; slot < 8; ++slot) {
        if (TessInput::GetKeyDown(slotKeys[slot])) avatar_->ChoseFastInventar(slot);
    }
}

void LocalMind::chooseWeapon() {
    chooseSlot(0);
    if (float notches = input::wheel(); notches != 0) avatar_->ChoseFastInventarWheel(notches > 0 ? -1 : 1);
    if (TessInput::GetKeyDown(Key::Mouse1) && avatar_->currentWeapon >= 0 && !avatar_->rechargingWeapon)
        avatar_->setAimMode(!avatar_->aimMode());
}

// The use key works on a near thing in the middle of the view. If there is none, it takes the weapon at the avatar's feet,
// because touch screens have one button for both.
void LocalMind::use() {
    const Use use = avatar_->isHide ? Use() : useInView();
    if (use.of)
        tellBattle(&BattleListener::mayDo, Localize::T(nameOf(use)), "F");
    else if (const int weapon = avatar_->touchedWeapon(); weapon >= 0)
        tellBattle(&BattleListener::mayDo, Localize::BCS_touch_pickup + '\n' + Localize::weaponNames[weapon], "E");
    if (avatar_->isHide || !TessInput::GetKeyDown(Key::F)) return;
    if (use.of)
        use.of->send(use.message, use.value);
    else
        avatar_->PickupItemTrigger();
}

const char* LocalMind::nameOf(const Use& use) const {
    if (use.message == "TryToDrive") return "Get in";
    if (avatar_->team == 1 && use.of->get<HidePlace>()) return "Hide";
    return use.of->get<MapTrigger>() ? "Use" : "Open";
}

// The vehicle under the crosshair: passengers and gaps in its body count as the vehicle, and so does a wall close behind it.
// Wrecks have another tag.
Ref<Object> LocalMind::vehicleIn(const Ray& look, const std::optional<RayHit>& seen) const {
    constexpr float around = 0.8f;
    const LayerMask layer = seen ? layerBit(seen->collider->object().layer()) : LayerMask();
    const float reach = layer & GameLayerMask::itemsAndSoid ? std::min(seen->distance, reachOfVehicles) : reachOfVehicles;
    if (avatar_->aimsGun() || (reach < reachOfVehicles && layer & GameLayerMask::items)) return {};
    for (const Ref<Collider>& part : physics::overlapSphere(look.at(reach), around, layerBit(GameLayer::Vehicle))) {
        if (Object& vehicle = part->object().root(); vehicle.tag() == "Transport") return vehicle;
    }
    return {};
}

// Whole bodies may stand in the way, and no single bones: each query for those costs time in a crowd.
LocalMind::Use LocalMind::useInView() const {
    const Ray ray = avatar_->getCamRay(true);
    const auto seen = physics::raycast(ray.origin, ray.direction, reachOfItems, GameLayerMask::all & ~GameLayerMask::bones);
    if (Ref<Object> vehicle = vehicleIn(ray, seen)) return {vehicle, "TryToDrive", avatar_->onlineId};
    if (!seen) return {};
    Object& found = seen->collider->object();
    Ref<Object> item = GameUtils::FindLayerRecursively(found, GameLayer::Item);
    Ref<ItemPropsScript> properties = item ? item->getInParents<ItemPropsScript>() : nullptr;
    const bool isForMe = properties && (properties->canActivate || (properties->canUp && !avatar_->isZombie()));
    return isForMe ? Use{properties->object(), "Activate", avatar_} : Use();
}

// Help with aiming

bool LocalMind::helpsAim() const {
    const WeaponParamsObj* weapon = avatar_->currentWeaponParams();
    const bool isWanted =
        Tess::OH && Tess::OH->autofire && weapon && weapon->autoFire && (!weapon->sniper || avatar_->aimMode());
    return isWanted && !aimsByMouse_ && Tess::BCS;
}

float LocalMind::reachOfHelp() const {
    const PlayerConfig& config = avatar_->config();
    return std::min(avatar_->aimMode() ? config.autoFireDistAim : config.autoFireDist,
                    avatar_->currentWeaponParams()->Distance);
}

// Pulls the trigger while an enemy is in the middle of the view.
void LocalMind::autoFire(Controls& controls) const {
    if (!helpsAim()) return;
    const Ray ray = avatar_->getCamRay(true);
    auto seen = physics::raycast(ray.origin, ray.direction, reachOfHelp(), GameLayerMask::all);
    if (!seen) return;
    Ref<Pawn> pawn = seen->collider->object().getInParents<Pawn>();
    if (!pawn || pawn->dead) return;
    controls.fire = !rules().areMates(avatar_->team, pawn->getTeam());
}

// Online, the help leads to avatars only; offline also to monsters, turrets and dummies.
std::vector<Ref<Pawn>> LocalMind::targets() {
    if (realtime().offlineMode()) return world().all<Pawn>();
    std::vector<Ref<Pawn>> avatars;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) avatars.push_back(row.ps);
    return avatars;
}

// Draws the view towards the nearest enemy that is almost in it.
void LocalMind::autoAim(Controls& controls) const {
    if (!helpsAim()) return;
    const PlayerConfig& config = avatar_->config();
    const Ray ray = avatar_->getCamRay(true);
    float nearest = reachOfHelp();
    Vector3 way(0);
    for (const Ref<Pawn>& pawn : targets()) {
        if (!pawn || pawn == avatar_ || pawn->dead) continue;
        const Ref<ArmedPawn> other = pawn.as<ArmedPawn>();
        if ((other && other->isHide) || rules().areMates(avatar_->team, pawn->getTeam())) continue;
        Vector3 to = pawn->transform().position() + up * targetHeight - ray.origin;
        float distance = glm::length(to);
        if (distance > nearest || angleBetween(ray.direction, to) >= config.autoaimAngle) continue;
        if (physics::raycast(ray.origin, to, std::max(0.f, distance - 1), hidesTargets)) continue;
        nearest = distance;
        way = to;
    }
    if (way == Vector3(0)) return;
    Vector3 now = anglesOf(lookRotation(ray.direction)), wanted = anglesOf(lookRotation(way));
    controls.turn +=
        Vector2(angleDifference(now.y, wanted.y), -angleDifference(now.x, wanted.x)) * frameTime() * config.autoaimForce;
}

}
