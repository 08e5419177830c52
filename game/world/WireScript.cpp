#include "game/world/WireScript.h"

namespace tess {

void WireScript::describe(Describe<WireScript>& wire) { wire.field("id", &WireScript::id); }

void WireScript::SetParameters(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id) {
    trigger = triggerId_1 | triggerId_2 << 8;
    this->delay = delay;
    this->targetType = targetType;
    target = xt | yt << 8 | zt << 16;
    this->id = id;
}

}
