#include "game/player/FPSCamera.h"

#include "engine/audio/AudioListener.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/layers.h"
#include "game/weapons/ArmedPawn.h"

#include <cmath>

namespace tess {

void FPSCamera::describe(Describe<FPSCamera>& view) {
    view.field("bobFreq", &FPSCamera::bobFreq).field("bobAmp", &FPSCamera::bobAmp).field("bobScale", &FPSCamera::bobScale);
}

void FPSCamera::start() {
    _ps = object().getInParents<ArmedPawn>();
    _au = object().getBelow<AudioListener>(true);
    cameraComp = object().getBelow<Camera>(true);
    playerView = object().addChild("CamFPS").add<Camera>();
    playerView->hdr = cameraComp->hdr;
    playerView->renderPath = cameraComp->renderPath;
    playerView->backdrop = Backdrop::picture;
    playerView->order = 2;
    playerView->layers = 1u << layerByName("FPSWeapon");
    playerView->nearPlane = 0.01f;
}

void FPSCamera::lateUpdate() {
    bool sees = cameraComp->isLive();
    playerView->setEnabled(sees && !_ps->view3face);
    // Aiming brings the target nearer, but the gun only a little.
    playerView->fieldOfView = lerp(cameraComp->fieldOfView, _ps->fieldOfView, 0.5f);
    if (_au) _au->setEnabled(sees);

    Vector3 way(_ps->moveDir.x, 0, _ps->moveDir.z);
    if (_ps->aimMode()) {
        bob = Vector3(0);
    } else if (_ps->grounded && glm::dot(way, way) > 0.1f) {
        constexpr float steps = 60;    // frames a second for which the amplitudes are meant
        Vector3 swing(std::sin(gameTime() * bobFreq.x), std::sin(gameTime() * bobFreq.y), 0);
        bob += swing * bobAmp * bobScale * (frameTime() * steps);
    } else {
        bob = lerp(bob, Vector3(0), clamp01(frameTime() * 6));
    }
    playerView->transform().setLocalPosition(bob);
}

}
