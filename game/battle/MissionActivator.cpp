#include "game/battle/MissionActivator.h"

#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"

namespace tess {

void MissionActivator::describe(Describe<MissionActivator>& activator) {
    activator.field("mission", &MissionActivator::mission)
        .field("enableObjects", &MissionActivator::enableObjects)
        .field("disableObjects", &MissionActivator::disableObjects);
}

void MissionActivator::battleBegan() {
    if (Tess::BCS->gameType != GameType::mission || Tess::OH->tempMap->missionId != mission) return;
    for (const Ref<Object>& object : enableObjects) object->setActive(true);
    for (const Ref<Object>& object : disableObjects) object->setActive(false);
}

}
