#include "game/platform/IPlatform.h"

#include "engine/scene/World.h"
#include "game/core/Tess.h"

namespace tess {

void IPlatform::describe(Describe<IPlatform>&) {}

void IPlatform::created() {
    Tess::SN = *this;
    world().keep(object());
}

void IPlatform::destroyed() { Tess::release(Tess::SN, *this); }

}
