#include "engine/ui/Zoom.h"

#include "engine/ui/Widget.h"
#include "engine/ui/screen.h"

#include <algorithm>

namespace tess {

void Zoom::describe(Describe<Zoom>& zoom) { zoom.field("factor", &Zoom::factor); }

float Zoom::at(const Object& object) {
    float factor = 1;
    if (!forFingers) return factor;
    for (const Object* next = &object; next; next = next->parent()) {
        if (Ref<Zoom> zoom = next->get<Zoom>()) factor = zoom->factor;    // the outermost one counts
    }
    return factor;
}

void Zoom::created() {
    const Object* around = object().parent();
    if (!forFingers || factor == 1 || (around && around->getInParents<Zoom>())) return;
    factor = std::min(factor, unitsOf(screenPixels(), leastScreen).x / leastWidth);
    transform().setLocalScale({factor, factor, 1});
    const Length side((1 - 1 / factor) / 2, 0);
    get<Widget>()->setMargins(side, side, side, side);
}

}
