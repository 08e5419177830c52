#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

class NewDoorScript;

// A section of a map that people escape through.
struct Milestones {
    List<Ref<Object>> chekcPoints;             // where everybody begins a life while it is the newest one
    List<Ref<NewDoorScript>> systemDoors;      // that lead into it
    int timeOpenDoors = 0;                     // seconds of play until they open
    static void describe(Describe<Milestones>& section);
};

// What a map has for the escape; its sections in their order, the first one open from the beginning.
class EscapeConfigLocal : public Component {
    COMPONENT(EscapeConfigLocal, Component)

public:
    List<Milestones> milestones;
};

}
