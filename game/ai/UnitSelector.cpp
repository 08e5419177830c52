#include "game/ai/UnitSelector.h"

#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Physics.h"

namespace tess {

void UnitSelector::describe(Describe<UnitSelector>& selector) {
    selector.field("navMeshAgent", &UnitSelector::navMeshAgent);
}

void UnitSelector::update() {
    if (!navMeshAgent || !input::pointer().pressed || !Camera::main()) return;
    const Ray look = Camera::main()->screenRay(input::pointer().position);
    if (const auto seen = physics::raycast(look.origin, look.direction)) navMeshAgent->setDestination(seen->point);
}

}
