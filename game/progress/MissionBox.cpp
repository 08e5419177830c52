#include "game/progress/MissionBox.h"

#include "engine/base/Random.h"

namespace tess {

namespace {

MissionDesc firstMission() { return MissionBox::missions.empty() ? MissionDesc() : MissionBox::missions[0]; }

}

MissionDesc MissionBox::FindMissionById(int id) {
    for (const MissionDesc& mission : missions) {
        if (mission.id == id) return mission;
    }
    return firstMission();
}

MissionDesc MissionBox::RandomMission() {
    for (const MissionDesc& mission : missions) {
        if (mission.enabled && randomFloat(0, 1) > 0.5f) return mission;
    }
    return firstMission();
}

}
