#include "game/battle/SurvivalRespawnScript.h"

#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

void SurvivalRespawnScript::describe(Describe<SurvivalRespawnScript>&) {}

void SurvivalRespawnScript::mark(PlayerScript& dead) {
    const Asset<Template>& marker = Tess::BCS->reviveMarker;
    const auto known = world().all<SurvivalRespawnScript>();
    if (!marker || std::ranges::any_of(known, [&](const auto& one) { return one->fallen_ == dead; })) return;
    if (auto made = copy(marker, dead.transform().position()).get<SurvivalRespawnScript>()) made->fallen_ = dead;
}

// Every client sees who is here, and the fallen one's own client brings him back.
void SurvivalRespawnScript::update() {
    constexpr float reach = 1.6f, falls = 2;    // metres, seconds
    if (!fallen_ || !fallen_->dead) return destroy(object());
    if (isSaved_ || gameTime() - fallen_->deadTime < falls) return;    // else two who stand together would never die
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps->presence() != Presence::living) continue;
        if (glm::distance(row.ps->transform().position(), transform().position()) < reach) return save(*row.ps);
    }
}

void SurvivalRespawnScript::save(PlayerScript& rescuer) {
    const Vector3 above = transform().position() + up * 2.f;
    isSaved_ = true;
    if (fallen_->runsHere()) {
        fallen_->SurvivalRespawn(transform().position());
        if (fallen_->isOwn()) Tess::BCS->ShowText(above, Localize::he_saved_you + ' ' + rescuer.playerName);
    }
    if (!rescuer.isOwn()) return;
    Tess::BCS->ShowText(above, Localize::you_saved + ' ' + fallen_->playerName);
    Tess::BCS->bonusCounters.add(BonusVariableType::saves);
}

}
