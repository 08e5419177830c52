#include "game/hud/HUDSiege.h"

#include "game/battle/Survival.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/Pawn.h"

namespace tess {

void HUDSiege::describe(Describe<HUDSiege>& panel) {
    panel.field("pause", &HUDSiege::pause).field("timer", &HUDSiege::timer);
}

void HUDSiege::avatarEntered() { object().setActive(Tess::BCS && Tess::BCS->gameTypeController.as<Survival>()); }

void HUDSiege::update() {
    const Ref<Survival> siege = Tess::BCS ? Tess::BCS->gameTypeController.as<Survival>() : nullptr;
    if (!siege || values.size() < 4) return;
    const int players = Tess::BCS->count().playing;
    values[0]->setValue(players);
    values[1]->setValue(std::to_string(std::min(siege->survivalWaveNum, siege->maxWave)) + "/" +
                        std::to_string(siege->maxWave));
    values[2]->setValue(players - static_cast<int>(Tess::BCS->placesOfLiving().size()));
    values[3]->setValue(static_cast<int>(Pawn::livingMonsters().size()));
    const int seconds = static_cast<int>(std::ceil(siege->pause()));
    pause->setActive(seconds > 0);
    timer->setTimer(seconds);
}

}
