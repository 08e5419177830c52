#include "game/battle/SurvivalRespawnScript.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

namespace tess {

void SurvivalRespawnScript::describe(Describe<SurvivalRespawnScript>&) {}

void SurvivalRespawnScript::mark(PlayerScript& dead) {
    const Asset<Template>& marker = Tess::BCS->reviveMarker;
    const auto known = world().all<SurvivalRespawnScript>();
    if (!marker || std::ranges::any_of(known, [&](const auto& one) { return one->fallen_ == dead; })) return;
    const Ref<SurvivalRespawnScript> place = copy(marker, dead.transform().position()).get<SurvivalRespawnScript>();
    if (!place) return;
    place->fallen_ = dead;
    if (!dead.isOwn()) return;
    // His own marker would hide the ground around him, and its mark on the screen the time until his next life.
    place->object().setTag({});
    place->get<MeshRenderer>()->setEnabled(false);
}

// Every client checks who is near. The dead player's own client revives him.
void SurvivalRespawnScript::update() {
    constexpr float reach = 1.6f, falls = 2;    // metres, seconds
    if (!fallen_ || !fallen_->dead) return destroy(object());
    if (isSaved_ || gameTime() - fallen_->deadTime < falls) return;    // otherwise two players side by side could never die
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps->presence() != Presence::living) continue;
        if (glm::distance(row.ps->transform().position(), transform().position()) < reach) return save(*row.ps);
    }
}

void SurvivalRespawnScript::save(PlayerScript& rescuer) {
    constexpr float isRead = 3;    // seconds for which the text is shown
    isSaved_ = true;
    if (fallen_->runsHere()) {
        fallen_->SurvivalRespawn(transform().position());
        if (fallen_->isOwn())
            tellBattle(&BattleListener::message, Localize::he_saved_you + ' ' + rescuer.playerName, isRead);
    }
    if (!rescuer.isOwn()) return;
    tellBattle(&BattleListener::message, Localize::you_saved + ' ' + fallen_->playerName, isRead);
    Tess::BCS->bonusCounters.add(BonusVariableType::saves);
}

}
