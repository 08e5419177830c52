/*
 * Starts a tween whenever the component is enabled: alpha from 0 to 1 with a Panel, otherwise
 * scale from fromScale to one.
 */
#include "engine/ui/Appear.h"

#include "engine/ui/Panel.h"
#include "engine/ui/Tween.h"

namespace tess {

void Appear::describe(Describe<Appear>& appear) {
    appear.field("seconds", &Appear::seconds).field("fromScale", &Appear::fromScale);
}

void Appear::enabled() {
    if (Ref<Panel> panel = get<Panel>()) {
        // The tween is given just its goal, so the starting value has to be set first.
        panel->setAlpha(0);
        TweenAlpha::begin(object(), seconds, 1);
    } else {
        transform().setLocalScale({fromScale, fromScale, 1});
        TweenScale::begin(object(), seconds, one);
    }
}

}
