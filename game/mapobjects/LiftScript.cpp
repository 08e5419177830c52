#include "game/mapobjects/LiftScript.h"

#include "engine/physics/Collider.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void LiftScript::describe(Describe<LiftScript>& lift) {
    lift.field("liftSpeed", &LiftScript::liftSpeed).field("topSpeed", &LiftScript::topSpeed);
}

// Copies of avatars rise by the same rule. They would fall between two records otherwise.
void LiftScript::triggerStayed(Collider& other) {
    const Ref<PlayerScript> avatar = other.object().root().get<PlayerScript>();
    if (status != 1 || !Tess::BCS || !avatar || avatar->dead) return;
    constexpr float slowing = 3;       // metres a second, for each metre up to the top
    constexpr float footing = 0.3f;    // metres below the top; there the avatar stands as on the ground
    const float top = static_cast<float>(std::max(y1, y2)) + 0.4f, left = top - avatar->transform().position().y;
    const float weight = -Tess::BCS->gravity * fixedStep, wanted = std::min(left * slowing, topSpeed);
    float& rise = avatar->moveDir.y;
    if (rise < wanted) rise = std::min(rise + liftSpeed * fixedStep + weight, wanted);
    if (left < footing && avatar->runsHere()) avatar->grounded = true;
}

}
