#include "game/player/FPSHands.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/graphics/Renderer.h"
#include "game/core/Tess.h"
#include "game/server/ResourceManager.h"

namespace tess {

void FPSHands::describe(Describe<FPSHands>& hands) {
    hands.field("animThrow", &FPSHands::animThrow)
        .field("rightGand", &FPSHands::rightGand)
        .method("Throw", &FPSHands::Throw)
        .method("DressSkin", &FPSHands::DressSkin);
}

void FPSHands::start() { _anim = object().getBelow<ClipPlayer>(); }

void FPSHands::Throw() {
    if (!_anim || !animThrow) return;
    _anim->stop();
    _anim->play(animThrow);
}

void FPSHands::DressSkin(int playerSkin, int team) {
    if (_smr) return;
    if (dress("Arm_Left", playerSkin, team))
        dress("Arm_Left001", playerSkin, team);
    else
        dress("Hand_mesh", playerSkin, team);
}

bool FPSHands::dress(const char* part, int skin, int team) {
    Ref<Object> found = object().findBelow(part);
    if (Ref<Renderer> mesh = found ? found->get<Renderer>() : nullptr) {
        _smr = mesh;
        if (Asset<Material> paint = Tess::RM().playerSkin(skin, team)) mesh->setMaterial(paint);
    }
    return bool(found);
}

}
