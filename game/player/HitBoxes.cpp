#include "game/player/HitBoxes.h"

#include "engine/graphics/BodyRenderer.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"

namespace tess {

void HitBoxes::describe(Describe<HitBoxes>&) {}

void HitBoxes::created() {
    Ref<BodyRenderer> figure = get<BodyRenderer>();
    if (!figure || !figure->model()) return;
    for (const Model::Joint& joint : figure->model()->joints()) {
        Ref<Object> bone = figure->bone(joint.name);
        if (!bone || bone->get<BoxCollider>()) continue;
        bone->setLayer(GameLayer::Bones);
        BoxCollider& box = bone->add<BoxCollider>();
        box.setCenter(joint.bounds.center - joint.at);
        box.setSize(joint.bounds.size);
    }
}

}
