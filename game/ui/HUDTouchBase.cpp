#include "game/ui/HUDTouchBase.h"

namespace tess {

void HUDTouchBase::describe(Describe<HUDTouchBase>& touch) { touch.field("zone", &HUDTouchBase::zone); }

}
