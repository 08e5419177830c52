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
#include "game/player/PlayerScript.h"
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

// True when the avatar is near the place. Other clients may see it a moment late, so the distance is generous.
bool isAt(const PlayerScript& avatar, const Object& place) {
    constexpr float sprintOfAMoment = 8;    // metres
    return glm::distance(avatar.transform().position(), place.transform().position()) < sprintOfAMoment;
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
    tellBattle(&BattleListener::message, Localize::cant_take_flag_no_players, shownFor);
}

void FlagScript::MyOnCollisionEnter(Collider& other) {
    const Ref<PlayerScript> avatar = ownAvatar(other);
    if (avatar && flagState.state == FlagState::dropped)
        ask(avatar->team == team ? FlagState::onBase : FlagState::captured, *avatar);
}

// Master

void FlagScript::AskFlagState(int asked, int state, int playerId) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    if (asked != team || !avatar || avatar->dead) return;
    const bool isHere = isAt(*avatar, *flag), isOwn = avatar->team == team;
    if (state == static_cast<int>(FlagState::captured)) {
        if (isHere && !isOwn && flagState.state != FlagState::captured)
            Tess::BCS->NO->ChangeFlagState(team, FlagState::captured, playerId);
    } else if (state == static_cast<int>(FlagState::onBase)) {
        if (isHere && isOwn && flagState.state == FlagState::dropped)
            Tess::BCS->NO->ChangeFlagState(team, FlagState::onBase, playerId);
        else if (carrier() == avatar)
            bringHome(*avatar);
    }
}

// Scores when the carrier is at his own flag, and that flag is at home.
void FlagScript::bringHome(const PlayerScript& avatar) const {
    const bool isHome = std::ranges::any_of(world().all<FlagScript>(), [&](const Ref<FlagScript>& each) {
        return each->team == avatar.team && each->flagState.state == FlagState::onBase && isAt(avatar, *each->flagBase);
    });
    if (!isHome) return;
    Tess::BCS->NO->ChangeFlagState(team, FlagState::onBase, avatar.onlineId);
    Tess::BCS->NO->FlagCaptured(avatar.onlineId, avatar.team, team);
}

// The flag drops when its carrier dies or leaves the room. A dropped flag returns home after some time.
void FlagScript::watch() const {
    if (flagState.state == FlagState::captured) {
        const Ref<PlayerScript> avatar = carrier();
        if (avatar && !avatar->dead) return;
        Tess::BCS->NO->ChangeFlagState(team, FlagState::dropped, flagState.playerCaptured);
        Tess::BCS->NO->PlaceFlag(team, flag->transform().position());
    } else if (flagState.state == FlagState::dropped && gameTime() > flagState.droppedTime + dropTimeToReturn) {
        Tess::BCS->NO->ChangeFlagState(team, FlagState::onBase, 0);
    }
}

// State changes

void FlagScript::ChangeFlagState(int changed, int state, int playerId) {
    const auto now = static_cast<FlagState>(state);
    if (changed != team) return;
    if (signal && now != flagState.state) signal->play();
    const bool isReturned = now == FlagState::onBase && flagState.state == FlagState::dropped;
    if (isReturned && playerId != 0 && playerId == Tess::BCS->playerId())
        tellBattle(&BattleListener::message, Localize::you_returned_flag, 2.f);
    flagState = {team, now, playerId, gameTime()};
    flagTouchGO->setActive(now == FlagState::dropped);
    const Ref<PlayerScript> avatar = carrier();
    showAll(*flag, !avatar || !avatar->isOwn());    // hidden on the player's own back, where it would cover his view
    if (now == FlagState::onBase) put(flagBase->transform().position(), flagBase->transform().rotation());
    if (now != FlagState::dropped) return;
    const Vector3 place = flag->transform().position() + up;
    const auto floor = physics::raycast(place, -up, 40, GameLayerMask::solid);
    put(floor ? floor->point : place, noRotation);
}

void FlagScript::PlaceFlag(int placed, Vector3 place) {
    if (placed == team && flagState.state == FlagState::dropped) put(place, noRotation);
}

void FlagScript::put(Vector3 place, Quaternion rotation) { flag->transform().setPose(place, rotation); }

void FlagScript::update() {
    if (!Tess::BCS || !Tess::BCS->NO || Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    if (!realtime().room() || realtime().player().isMaster()) watch();
}

void FlagScript::lateUpdate() {
    const Ref<PlayerScript> avatar = carrier();
    if (!avatar || avatar->dead) return;
    const Transform& body = avatar->transform();
    put(body.position() + body.rotation() * Vector3(0, 0.4f, -0.28f), body.rotation());
}

}
