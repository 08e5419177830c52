#include "game/battle/DominatingPointScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/format.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/world/ItemPropsScript.h"

#include <cmath>

namespace tess {

namespace {

constexpr float captureTime = 3;    // seconds

}

void DominatingPointScript::describe(Describe<DominatingPointScript>& point) {
    point.field("index", &DominatingPointScript::index)
        .field("dominatingPointRenderer", &DominatingPointScript::dominatingPointRenderer)
        .field("light", &DominatingPointScript::light)
        .field("light2", &DominatingPointScript::light2)
        .field("taken", &DominatingPointScript::taken)
        .field("teamCaptured", &DominatingPointScript::_teamCaptured)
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
    shownSeconds_ = 0;
    if (teamCaptured() != -1) Tess::BCS->NO->ChangeDominatingPointState(itemId(), -1);
}

void DominatingPointScript::update() {
    if (!_dominant) return;
    const float distance = glm::distance(_dominant->transform().position(), transform().position());
    if (_dominant->dead || distance > 2 * _dist || _dominant->team == teamCaptured()) {
        _dominant = {};
        return;
    }
    const float left = _dominatingEnd - gameTime();
    if (left <= 0) {
        const int team = std::exchange(_dominant, {})->team;
        Tess::BCS->NO->ChangeDominatingPointState(itemId(), team);
        tellBattle(&BattleListener::message, Localize::domination_done, 2.f);
    } else if (const int seconds = static_cast<int>(std::ceil(left)); std::exchange(shownSeconds_, seconds) != seconds) {
        tellBattle(&BattleListener::message, formatText(Localize::domination_wait, seconds), 1.f);
    }
}

void DominatingPointScript::ChangeTeam(int newTeam) {
    if (newTeam == teamCaptured()) return;
    _teamCaptured = newTeam + 1;
    // Whoever is here for another side begins anew.
    if (newTeam != -1) _dominant = {};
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
