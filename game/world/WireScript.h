#pragma once

#include "engine/scene/Component.h"

namespace tess {

enum class TriggerTargetType { noTarget, AA, trigger, item, coords };
inline EnumNames enumNames(TriggerTargetType) {
    return {{"noTarget", 0}, {"AA", 1}, {"trigger", 2}, {"item", 3}, {"coords", 4}};
}

// Connects a trigger with a thing to switch, or with the place of a teleport. In scenes, a wire is a part of its trigger.
class WireScript : public Component {
    COMPONENT(WireScript, Component)

public:
    Ref<Object> targetObj;    // an action area or a trigger
    Vector3 targetCube{0};    // place of a teleport
    TriggerTargetType targetType = TriggerTargetType::noTarget;
    float delay = 0;    // in fifths of a second
    int id = 0;

    // Format of older maps: the trigger's number in two bytes, and the target's in three.
    void SetParameters(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id);
};

}
