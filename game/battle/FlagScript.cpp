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
#include "game/server/GameParamsScript.h"

#include <algorithm>

namespace tess {

namespace {

// The own avatar, when it is what has touched something and can do something with a flag.
Ref<PlayerScript> ownAvatar(const Collider& other) {
    const Ref<PlayerScript> avatar = other.object().getInParents<PlayerScript>();
    const bool plays = Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::game && Tess::BCS->NO;
    return plays && avatar && avatar->isOwn() && !avatar->dead ? avatar : nullptr;
}

}

void FlagScript::describe(Describe<FlagScript>& flag) {
    flag.field("team", &FlagScript::team)
        .field("flag", &FlagScript::flag)
        .field("flagBase", &FlagScript::flagBase)
        .field("flagTouchGO", &FlagScript::flagTouchGO)
        .field("dropTimeToReturn", &FlagScript::dropTimeToReturn)
        .field("signal", &FlagScript::signal)
        .method("ChangeFlagState", &FlagScript::ChangeFlagState)
        .method("PlaceFlag", &FlagScript::PlaceFlag);
}

void FlagTouchScript::describe(Describe<FlagTouchScript>& zone) { zone.field("fs", &FlagTouchScript::fs); }

void FlagScript::start() { flagTouchGO->setActive(flagState.state == FlagState::dropped); }

bool FlagScript::takeScore(int player) {
    if (flagState.state != FlagState::onBase || player <= 0 || flagState.playerCaptured != player) return false;
    flagState.playerCaptured = 0;
    return true;
}

void FlagScript::tell(FlagState state, int player) const { Tess::BCS->NO->ChangeFlagState(team, state, player); }

Ref<PlayerScript> FlagScript::carrier() const {
    if (flagState.state != FlagState::captured || !Tess::BCS) return {};
    // The players' table has gaps while it is written anew.
    const Ref<PlayerScript> avatar = PlayerScript::FromId(flagState.playerCaptured);
    return avatar && avatar->presence() != Presence::lost ? avatar : nullptr;
}

// Touches

// At home
void FlagScript::triggerStayed(Collider& other) {
    const Ref<PlayerScript> avatar = ownAvatar(other);
    if (!avatar || flagState.state != FlagState::onBase) return;
    const bool carries = std::ranges::any_of(world().all<FlagScript>(),
                                             [&](const Ref<FlagScript>& each) { return each->carrier() == avatar; });
    if (avatar->team == team) {
        if (carries) score(*avatar);
    } else if (!carries) {
        if (Tess::BCS->playersInTeam[team] > 0)
            tell(FlagState::captured, avatar->onlineId);
        else if (Tess::GPS)
            Tess::GPS->printMessage(Localize::cant_take_flag_no_players, {1, 0, 0, 1});
    }
}

void FlagScript::score(const PlayerScript& avatar) {
    for (const Ref<FlagScript>& carried : world().all<FlagScript>()) {
        if (carried->carrier().get() != &avatar) continue;
        const int loser = carried->team;
        carried->tell(FlagState::onBase, avatar.onlineId);
        Tess::BCS->NO->FlagCaptured(avatar.onlineId, avatar.team, loser);
        Tess::BCS->bonusCounters.add(BonusVariableType::capturedTheFlag);
        return;
    }
}

void FlagScript::MyOnCollisionEnter(Collider& other) {
    const Ref<PlayerScript> avatar = ownAvatar(other);
    if (!avatar || flagState.state != FlagState::dropped) return;
    tell(avatar->team == team ? FlagState::onBase : FlagState::captured, avatar->onlineId);
    if (avatar->team == team) tellBattle(&BattleListener::message, Localize::you_returned_flag, 2.f);
}

// Changes

void FlagScript::ChangeFlagState(int changed, int state, int playerId) {
    const auto now = static_cast<FlagState>(state);
    if (changed != team) return;
    // It went home by time, but somebody has been faster.
    if (now == FlagState::onBase && playerId == 0 && flagState.state == FlagState::captured) return;
    if (signal && now != flagState.state) signal->play();
    flagState = {team, now, playerId, gameTime()};
    flagTouchGO->setActive(now == FlagState::dropped);
    const Ref<PlayerScript> avatar = carrier();
    showAll(*flag, !avatar || !avatar->isOwn());    // one's own would only stand in the way of the view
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
    const bool isMaster = !realtime().room() || realtime().player().isMaster();
    if (flagState.state == FlagState::captured) watchCarrier();
    if (isMaster && flagState.state == FlagState::dropped && gameTime() > flagState.droppedTime + dropTimeToReturn)
        tell(FlagState::onBase, 0);
}

// The dead drop it themselves, the master does it for those who are gone.
void FlagScript::watchCarrier() const {
    const Ref<PlayerScript> avatar = carrier();
    const bool isMaster = !realtime().room() || realtime().player().isMaster();
    if (avatar ? avatar->isOwn() && avatar->dead : isMaster) tell(FlagState::dropped, flagState.playerCaptured);
}

void FlagScript::lateUpdate() {
    const Ref<PlayerScript> avatar = carrier();
    if (!avatar || avatar->dead) return;
    const Transform& body = avatar->transform();
    put(body.position() + body.rotation() * Vector3(0, 0.4f, -0.28f), body.rotation());
}

}
