/*
 * Sets up a wire from the numbers of an older map: resolves its target by kind, then enters the
 * wire into the list of the trigger that fires it. Triggers and action areas must already have
 * their ids, and CubeGen::WCS must be the world being loaded.
 */
#include "game/world/WireScript.h"

#include "game/world/CubeGen.h"
#include "game/world/MapTrigger.h"
#include "game/world/WorldCubes.h"

namespace tess {

void WireScript::describe(Describe<WireScript>& wire) {
    wire.field("targetObj", &WireScript::targetObj)
        .field("targetCube", &WireScript::targetCube)
        .field("targetType", &WireScript::targetType)
        .field("delay", &WireScript::delay)
        .field("id", &WireScript::id);
}

void WireScript::SetParameters(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id) {
    this->targetType = static_cast<TriggerTargetType>(targetType);
    this->delay = static_cast<float>(delay);
    this->id = id;
    // The lowest byte comes first: 5, 1, 0 give 5 + 256 = 261.
    const int target = xt | yt << 8 | zt << 16;
    if (this->targetType == TriggerTargetType::trigger) targetObj = CubeGen::WCS->FindTrigger(target);
    if (this->targetType == TriggerTargetType::AA) targetObj = CubeGen::WCS->FindAAGO(target);
    if (this->targetType == TriggerTargetType::coords) targetCube = Vector3(xt, yt, zt);
    if (Ref<Object> source = CubeGen::WCS->FindTrigger(triggerId_1 | triggerId_2 << 8))
        source->get<MapTrigger>()->wires.push_back(*this);
}

}
