#include "game/battle/EscapeConfigLocal.h"

#include "game/mapobjects/NewDoorScript.h"

namespace tess {

void Milestones::describe(Describe<Milestones>& section) {
    section.field("chekcPoints", &Milestones::chekcPoints)
        .field("systemDoors", &Milestones::systemDoors)
        .field("timeOpenDoors", &Milestones::timeOpenDoors);
}

void EscapeConfigLocal::describe(Describe<EscapeConfigLocal>& config) {
    config.field("milestones", &EscapeConfigLocal::milestones);
}

}
