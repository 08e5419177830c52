#pragma once

#include "engine/scene/Component.h"

namespace tess {

enum class TriggerTargetType { noTarget, AA, trigger, item, coords };
inline EnumNames enumNames(TriggerTargetType) {
    return {{"noTarget", 0}, {"AA", 1}, {"trigger", 2}, {"item", 3}, {"coords", 4}};
}

// Leads from a trigger to what it switches, or to where it takes whoever fires it. In scenes wires are parts of their trigger.
class WireScript : public Component {
    COMPONENT(WireScript, Component)

public:
    Ref<Object> targetObj;    // an action area or a trigger
    Vector3 targetCube{0};    // for coords
    TriggerTargetType targetType = TriggerTargetType::noTarget;
    float delay = 0;    // in fifths of a second
    int id = 0;

    // As older maps have it: the number of the trigger in two bytes, that of the target in three.
    void SetParameters(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id);
};

}
