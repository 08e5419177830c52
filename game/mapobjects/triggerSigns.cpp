#include "game/mapobjects/triggerSigns.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Object.h"

namespace tess {

void TriggerAnimation::describe(Describe<TriggerAnimation>& sign) {
    sign.field("animationON", &TriggerAnimation::animationON)
        .field("animationOFF", &TriggerAnimation::animationOFF)
        .method("SetState", &TriggerAnimation::SetState);
}

void TriggerAnimation::SetState(int state) {
    if (Ref<ClipPlayer> player = get<ClipPlayer>()) player->play(Name(state != 0 ? animationON : animationOFF));
}

void TriggerChangeMaterial::describe(Describe<TriggerChangeMaterial>& sign) {
    sign.field("onMaterial", &TriggerChangeMaterial::onMaterial)
        .field("offMaterial", &TriggerChangeMaterial::offMaterial)
        .method("SetState", &TriggerChangeMaterial::SetState);
}

void TriggerChangeMaterial::SetState(int state) {
    if (Ref<Renderer> renderer = get<Renderer>()) renderer->setMaterial(state != 0 ? onMaterial : offMaterial);
}

}
