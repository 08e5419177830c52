#include "game/battle/FlagScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

#include <algorithm>

namespace tess {

namespace {

// The avatar of this client if it has touched the collider and can take flags now; otherwise empty.
Ref<PlayerScript> ownAvatar(const Collider& other) {
    const Ref<PlayerScript> avatar = other.object().getInParents<PlayerScript>();
    const bool plays = Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::game && Tess::BCS->NO;
    return plays && avatar && avatar->isOwn() && !avatar->dead ? avatar : nullptr;
}

bool decidesHere() { return !realtime().room() || realtime().player().isMaster(); }

constexpr float arm = 2;    // metres

// True when the avatar can reach the place from where this client sees it.
bool isAt(const PlayerScript& avatar, const Object& place) {
    return glm::distance(avatar.transform().position(), place.transform().position()) < arm + delays::copyError;
}

// The same for the master's answer. The avatar may have run on during a stall, and only its own client knows how far.
bool isAround(const PlayerScript& avatar, const Object& place) {
    return avatar.isOwn() || wasNear(avatar, place.transform().position(), arm);
}

}

void FlagScript::describe(Describe<FlagScript>& flag) {
    flag.field("team", &FlagScript::team)
        .field("flag", &FlagScript::flag)
        .field("flagBase", &FlagScript::flagBase)
        .field("flagTouchGO", &FlagScript::flagTouchGO)
        .field("dropTimeToReturn", &FlagScript::dropTimeToReturn)
        .field("signal", &FlagScript::signal)
        .method("AskFlagState", &FlagScript::AskFlagState)
        .method("ChangeFlagState", &FlagScript::ChangeFlagState)
        .method("PlaceFlag", &FlagScript::PlaceFlag);
}

void FlagTouchScript::describe(Describe<FlagTouchScript>& zone) { zone.field("fs", &FlagTouchScript::fs); }

void FlagScript::start() { flagTouchGO->setActive(flagState.state == FlagState::dropped); }

Ref<PlayerScript> FlagScript::carrier() const {
    if (flagState.state != FlagState::captured || !Tess::BCS) return {};
    // playersInfo can have rows without an avatar while it is rebuilt.
    const Ref<PlayerScript> avatar = PlayerScript::FromId(flagState.playerCaptured);
    return avatar && avatar->presence() != Presence::lost ? avatar : nullptr;
}

// Touches of avatars

// triggerStayed asks again in each step until the master has answered.
void FlagScript::ask(FlagState state, const PlayerScript& avatar) {
    constexpr float patience = 0.4f;
    if (gameTime() < nextAsk_) return;
    nextAsk_ = gameTime() + patience;
    if (state == FlagState::onBase) broughtAt_ = gameTime();
    Tess::BCS->NO->AskFlagState(team, state, avatar.onlineId);
}

// An avatar touches the flag at its base.
void FlagScript::triggerStayed(Collider& other) {
    const Ref<PlayerScript> avatar = ownAvatar(other);
    if (!avatar || flagState.state != FlagState::onBase) return;
    const auto flags = world().all<FlagScript>();
    const auto carried = std::ranges::find(flags, avatar, [](const Ref<FlagScript>& each) { return each->carrier(); });
    if (avatar->team == team) {
        if (carried != flags.end()) (*carried)->ask(FlagState::onBase, *avatar);
    } else if (carried == flags.end()) {
        if (Tess::BCS->playersInTeam[team] > 0)
            ask(FlagState::captured, *avatar);
        else
            refuse();
    }
}

void FlagScript::refuse() {
    constexpr float shownFor = 3, pause = 6;    // seconds
    if (gameTime() < nextRefusal_) return;
    nextRefusal_ = gameTime() + pause;
    tellBattle(&BattleListener::messageOf, BattleListener::red, Localize::cant_take_flag_no_players, shownFor);
}

void FlagScript::MyOnCollisionEnter(Collider& other) {
    const Ref<PlayerScript> avatar = ownAvatar(other);
    if (avatar && flagState.state == FlagState::dropped)
        ask(avatar->team == team ? FlagState::onBase : FlagState::captured, *avatar);
}

// Decisions. All clients judge the requests, and the master's calls change the flag.

void FlagScript::AskFlagState(int asked, int state, int playerId) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    if (asked != team || !avatar || avatar->dead) return;
    const auto wanted = static_cast<FlagState>(state);
    const bool isHere = isAt(*avatar, *flag), isOwn = avatar->team == team;
    const bool isTaken = wanted == FlagState::captured && isHere && !isOwn && flagState.state != FlagState::captured;
    const bool isReturned = wanted == FlagState::onBase && isHere && isOwn && flagState.state == FlagState::dropped;
    const bool isBrought = wanted == FlagState::onBase && carrier() == avatar && isBroughtHome(*avatar);
    if (!isTaken && !isReturned && !isBrought) return;
    if (!decidesHere()) {
        ++unanswered_;
        return;
    }
    Tess::BCS->NO->ChangeFlagState(team, wanted, playerId);
    if (isBrought) Tess::BCS->NO->FlagCaptured(playerId, avatar->team, team);
}

// The carrier is at his own flag, and that flag is at home.
bool FlagScript::isBroughtHome(const PlayerScript& avatar) const {
    return std::ranges::any_of(world().all<FlagScript>(), [&](const Ref<FlagScript>& each) {
        return each->team == avatar.team && each->flagState.state == FlagState::onBase && isAt(avatar, *each->flagBase);
    });
}

// The flag drops when its carrier dies or leaves the room. A dropped flag returns home after some time.
void FlagScript::watch() const {
    if (hasFallen() || isLeftBehind()) {
        Tess::BCS->NO->ChangeFlagState(team, FlagState::dropped, flagState.playerCaptured);
        Tess::BCS->NO->PlaceFlag(team, flag->transform().position(), 0);
    } else if (hasLainLong()) {
        Tess::BCS->NO->ChangeFlagState(team, FlagState::onBase, 0);
    }
}

bool FlagScript::hasFallen() const {
    const Ref<PlayerScript> avatar = carrier();
    return flagState.state == FlagState::captured && (!avatar || avatar->dead);
}

// A changed client could jump home with the flag, past all who guard the way. A late line alone never moves an avatar that far from
// the last place at which it was believed.
bool FlagScript::isLeftBehind() const {
    constexpr float leap = 30;    // metres
    const Ref<PlayerScript> avatar = carrier();
    return avatar && avatar->hasJumped() && glm::distance(avatar->transform().position(), believedAt_) > leap;
}

bool FlagScript::hasLainLong() const {
    return flagState.state == FlagState::dropped && gameTime() > flagState.droppedTime + dropTimeToReturn;
}

bool FlagScript::waitsForMaster() const {
    constexpr int patience = 8;    // requests, which an avatar repeats while it touches the flag
    return unanswered_ > patience || hasFallen() || hasLainLong();
}

bool FlagScript::mayTake(int player) const {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(player);
    return avatar && avatar->team != team && isAround(*avatar, *flag);
}

// A flag leaves a living carrier only at his base. One that lies somewhere needs a player beside it, or time.
bool FlagScript::mayReturn(int player) const {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(player), bearer = carrier();
    if (bearer && !bearer->dead)
        return bearer == avatar &&
               (avatar->isOwn() ? gameTime() < broughtAt_ + delays::longestStall : isAroundHome(*avatar) && !isLeftBehind());
    if (flagState.state != FlagState::dropped ||
        gameTime() > flagState.droppedTime + dropTimeToReturn - delays::longestStall)
        return true;
    return avatar && (avatar->team == team ? isAround(*avatar, *flag) : isAroundHome(*avatar));
}

// All carriers seem to be lost while the master's line stalls, so an honest master can be wrong, too.
bool FlagScript::mayDrop() { return hasFallen() || isLeftBehind() || decidesHere() || drops_.take(1, gameTime()); }

bool FlagScript::takeHomecoming(int player, int side) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(player);
    if (!avatar || avatar->team != side || side == team || std::exchange(broughtBy_, 0) != player) return false;
    return isAroundHome(*avatar);
}

bool FlagScript::isAroundHome(const PlayerScript& avatar) const {
    return std::ranges::any_of(world().all<FlagScript>(), [&](const Ref<FlagScript>& each) {
        return each->team == avatar.team && isAround(avatar, *each->flagBase);
    });
}

// State changes

void FlagScript::ChangeFlagState(int changed, int state, int playerId) {
    const auto now = static_cast<FlagState>(state);
    if (changed != team) return;
    if (signal && now != flagState.state) signal->play();
    const bool isReturned = now == FlagState::onBase && flagState.state == FlagState::dropped;
    if (isReturned && playerId != 0 && playerId == Tess::BCS->playerId())
        tellBattle(&BattleListener::message, Localize::you_returned_flag, 2.f);
    const bool isBrought = now == FlagState::onBase && flagState.state == FlagState::captured;
    broughtBy_ = isBrought && flagState.playerCaptured == playerId ? playerId : 0;
    flagState = {team, now, playerId, gameTime()};
    unanswered_ = 0;
    flagTouchGO->setActive(now == FlagState::dropped);
    believedAt_ = flag->transform().position();
    const Ref<PlayerScript> avatar = carrier();
    showAll(*flag, !avatar || !avatar->isOwn());    // hidden on the player's own back, where it would cover his view
    if (now == FlagState::onBase) put(flagBase->transform().position(), flagBase->transform().rotation());
    if (now != FlagState::dropped) return;
    const Vector3 place = flag->transform().position() + up;
    const auto floor = physics::raycast(place, -up, 40, GameLayerMask::solid);
    put(floor ? floor->point : place, noRotation);
    fell_ = flag->transform().position();
}

// All members have seen where the flag fell, so the master can move it only a little.
void FlagScript::PlaceFlag(int placed, Vector3 place, float lain, bool isForAll) {
    constexpr float unseen = delays::copyError + delays::sprint * static_cast<float>(delays::roundTrip);
    if (placed != team || flagState.state != FlagState::dropped) return;
    if (!isForAll) flagState.droppedTime = gameTime() - std::clamp(lain, 0.f, dropTimeToReturn);
    if (!isForAll || decidesHere() || glm::distance(place, fell_) < unseen) put(place, noRotation);
}

void FlagScript::put(Vector3 place, Quaternion rotation) { flag->transform().setPose(place, rotation); }

void FlagScript::update() {
    if (!Tess::BCS || !Tess::BCS->NO || Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    if (decidesHere()) watch();
}

void FlagScript::lateUpdate() {
    const Ref<PlayerScript> avatar = carrier();
    if (!avatar || avatar->dead || isLeftBehind()) return;
    const Transform& body = avatar->transform();
    if (!avatar->hasJumped()) believedAt_ = body.position();
    put(body.position() + body.rotation() * Vector3(0, 0.4f, -0.28f), body.rotation());
}

}
