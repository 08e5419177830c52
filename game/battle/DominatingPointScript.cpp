#include "game/battle/DominatingPointScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/format.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/world/ItemPropsScript.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tess {

namespace {

constexpr float captureTime = 3;           // seconds
constexpr int leastMilliseconds = 2000;    // of it, since the players' clocks differ and the point is freed a moment later

}

void DominatingPointScript::describe(Describe<DominatingPointScript>& point) {
    point.field("index", &DominatingPointScript::index)
        .field("dominatingPointRenderer", &DominatingPointScript::dominatingPointRenderer)
        .field("light", &DominatingPointScript::light)
        .field("light2", &DominatingPointScript::light2)
        .field("taken", &DominatingPointScript::taken)
        .field("teamCaptured", &DominatingPointScript::_teamCaptured)
        .method("AskForPoint", &DominatingPointScript::AskForPoint)
        .method("ChangeTeam", &DominatingPointScript::ChangeTeam);
}

int DominatingPointScript::itemId() const {
    const auto item = object().getInParents<ItemPropsScript>();
    return item ? item->id : -1;
}

bool DominatingPointScript::isAt(Vector3 place) const {
    const Vector3 way = glm::abs(place - transform().position());
    return std::max(way.x, way.z) < 2.3f && way.y < 2;
}

void DominatingPointScript::triggerStayed(Collider& other) {
    const Ref<PlayerScript> avatar = other.object().getInParents<PlayerScript>();
    if (!avatar || !avatar->isOwn() || avatar->dead || avatar == _dominant || avatar->team == teamCaptured()) return;
    if (!Tess::BCS || Tess::BCS->gameProcess != Battle::GameProcess::game || !Tess::BCS->NO) return;
    _dominant = avatar;
    _dominatingEnd = gameTime() + captureTime;
    _dist = std::max(2.0f, glm::distance(avatar->transform().position(), transform().position()));
    nextAsk_ = 0;
    shownSeconds_ = 0;
}

void DominatingPointScript::update() {
    if (!_dominant) return;
    const float distance = glm::distance(_dominant->transform().position(), transform().position());
    if (_dominant->dead || distance > 2 * _dist || _dominant->team == teamCaptured()) {
        _dominant = {};
        return;
    }
    const float left = _dominatingEnd - gameTime();
    if (const int wanted = teamCaptured() != -1 ? -1 : _dominant->team;
        (wanted == -1 || left <= 0) && gameTime() >= nextAsk_) {
        constexpr float patience = 0.4f;
        nextAsk_ = gameTime() + patience;
        Tess::BCS->NO->AskForPoint(itemId(), wanted, _dominant->onlineId);
    }
    if (const int seconds = static_cast<int>(std::ceil(left));
        seconds > 0 && std::exchange(shownSeconds_, seconds) != seconds)
        tellBattle(&BattleListener::messageOf, BattleListener::red, formatText(Localize::domination_wait, seconds), 1.f);
}

// All clients judge the requests, and the master's calls change the owner. How long the point has been free follows from the times
// of sending, so all of them find the same.
void DominatingPointScript::AskForPoint(int wanted, int player, int sentAt) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(player);
    if (!avatar || avatar->dead || (wanted != -1 && wanted != avatar->team)) return;
    const bool isFree = teamCaptured() == -1 && std::min(sentAt, realtime().milliseconds()) - freedAt_ > leastMilliseconds;
    if (wanted == -1 ? teamCaptured() == avatar->team : !isFree) return;
    // The others forgive more than the master. An avatar that jumps to and fro would otherwise make them disagree about the owner.
    constexpr float reach = 2;    // metres
    if (wasNear(*avatar, transform().position(), reach)) askedAt_[wanted] = gameTime();
    if (avatar->hasJumped() || avatar->distanceFrom(transform().position()) > reach + delays::copyError) return;
    if (!realtime().room() || realtime().player().isMaster())
        Tess::BCS->NO->ChangeDominatingPointState(itemId(), wanted);
    else
        ++unanswered_;
}

bool DominatingPointScript::mayChangeTo(int side) const {
    const auto asked = askedAt_.find(side);
    return side == teamCaptured() || (asked != askedAt_.end() && gameTime() < asked->second + delays::longestStall);
}

bool DominatingPointScript::waitsForMaster() const {
    constexpr int patience = 8;    // requests, which an avatar repeats while it stands at the point
    return unanswered_ > patience;
}

void DominatingPointScript::ChangeTeam(int newTeam, int sentAt) {
    if (newTeam == teamCaptured()) return;
    _teamCaptured = newTeam + 1;
    unanswered_ = 0;
    askedAt_.clear();
    if (newTeam == -1) {
        freedAt_ = sentAt;
    } else {
        if (_dominant && _dominant->team == newTeam)
            tellBattle(&BattleListener::messageOf, BattleListener::red, Localize::domination_done, 2.f);
        _dominant = {};    // an avatar that takes the point for another side starts again
    }
    showOwner();
    if (newTeam != -1 && taken) taken->play();
}

void DominatingPointScript::showOwner() {
    const bool isOwned =
        Tess::BCS && teamCaptured() >= 0 && static_cast<size_t>(teamCaptured()) < Tess::BCS->teamColor.size();
    const Color color = isOwned ? Tess::BCS->teamColor[teamCaptured()] : Color(1);
    if (dominatingPointRenderer) dominatingPointRenderer->material()->color = color;
    for (const Ref<Light>& lamp : {light, light2}) {
        if (lamp) lamp->color = color;
    }
}

}
