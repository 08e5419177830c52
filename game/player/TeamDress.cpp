#include "game/player/TeamDress.h"

#include "engine/graphics/Renderer.h"
#include "game/player/PlayerScript.h"

namespace tess {

void TeamDress::describe(Describe<TeamDress>& dress) { dress.field("mat", &TeamDress::mat); }

void TeamDress::start() {
    Ref<PlayerScript> avatar = object().getInParents<PlayerScript>();
    if (!avatar || avatar->team != 1 || mat.size() < 2) return;
    if (Ref<Renderer> part = object().getBelow<Renderer>()) part->setMaterial(mat[1]);
}

}
