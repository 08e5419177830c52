#include "game/mapobjects/LiftScript.h"

#include "engine/physics/Collider.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void LiftScript::describe(Describe<LiftScript>& lift) {
    lift.field("liftSpeed", &LiftScript::liftSpeed).field("topSpeed", &LiftScript::topSpeed);
}

void LiftScript::triggerStayed(Collider& other) {
    const Ref<PlayerScript> avatar = other.object().root().get<PlayerScript>();
    if (status != 1 || !Tess::BCS || !avatar || !avatar->runsHere() || avatar->dead) return;
    const float push = (liftSpeed - Tess::BCS->gravity) * fixedStep;
    float& rise = avatar->moveDir.y;
    if (rise < topSpeed) rise = std::min(rise + push, topSpeed);
}

}
