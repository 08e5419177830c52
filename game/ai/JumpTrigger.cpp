#include "game/ai/JumpTrigger.h"

#include "engine/physics/Collider.h"
#include "game/ai/ControllerMoveScript.h"

namespace tess {

void JumpTrigger::describe(Describe<JumpTrigger>& zone) { zone.field("jumpForce", &JumpTrigger::jumpForce); }

void JumpTrigger::triggerEntered(Collider& other) {
    const Ref<ControllerMoveScript> mover = other.object().get<ControllerMoveScript>();
    if (mover && glm::dot(mover->transform().forward(), transform().forward()) > 0) mover->Jump(jumpForce);
}

}
