#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

class NewDoorScript;

// A section of a map for the escape.
struct Milestones {
    List<Ref<Object>> chekcPoints;           // spawn places while this is the newest open section
    List<Ref<NewDoorScript>> systemDoors;    // gates into this section
    int timeOpenDoors = 0;                   // seconds of play until the gates open
    static void describe(Describe<Milestones>& section);
};

// The settings of a map for the escape. The sections are in their order, and the first one is open from the start.
class EscapeConfigLocal : public Component {
    COMPONENT(EscapeConfigLocal, Component)

public:
    List<Milestones> milestones;
};

}
