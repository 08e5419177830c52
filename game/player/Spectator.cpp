#include "game/player/Spectator.h"

#include "engine/graphics/Camera.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/TessInput.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>

namespace tess {

void Spectator::describe(Describe<Spectator>& spectator) { spectator.field("flySpeed", &Spectator::flySpeed); }

void Spectator::start() {
    controller = get<CharacterController>();
    cameraComp = object().getBelow<Camera>(true);
    cameraComp->order = 1;
    cameraComp->showLayer(GameLayer::Editor, false);
    for (const char* layer : {"UI", "MenuRoom", "FPSWeapon"}) cameraComp->showLayer(layerByName(layer), false);
    rotationX = transform().angles().y;
}

void Spectator::update() {
    static const Name mouseX = "Mouse X", mouseY = "Mouse Y", horizontal = "Horizontal", vertical = "Vertical",
                      jump = "Jump", down = "Down";
    float sensitivity = Tess::GPS ? Tess::GPS->mouseSens : 10;
    rotationX += sensitivity * TessInput::GetAxis(mouseX);
    rotationY = std::clamp(rotationY + sensitivity * TessInput::GetAxis(mouseY), minimumY, maximumY);
    transform().setLocalAngles({0, rotationX, 0});
    cameraComp->transform().setLocalAngles({-rotationY, 0, 0});

    auto sign = [](float value) { return value > 0 ? 1.f : value < 0 ? -1.f : 0.f; };
    Vector3 way = cameraComp->transform().forward() * sign(TessInput::GetAxis(vertical)) +
                  cameraComp->transform().right() * sign(TessInput::GetAxis(horizontal));
    if (TessInput::GetButton(jump)) way += transform().up();
    if (TessInput::GetButton(down)) way -= transform().up();
    controller->move(way * flySpeed * frameTime());
}

}
