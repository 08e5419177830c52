#include "game/ai/BotMoveScript.h"

#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/scene/Object.h"

namespace tess {

void BotMoveScript::describe(Describe<BotMoveScript>& mover) { mover.field("agent", &BotMoveScript::agent); }

void BotMoveScript::created() {
    agent = object().add<NavigationAgent>();
    agent->radius = 0.2f;
    agent->height = 1.8f;
}

void BotMoveScript::update() {
    constexpr float around = 10, arrived = 1;    // metres
    constexpr uint32_t firstArea = 1;
    if (agent->isPathPending() || (agent->hasPath() && agent->remainingDistance() > arrived)) return;
    const Vector3 somewhere = transform().position() + dice().inSphere() * around;
    agent->setDestination(navigation::sample(somewhere, around, firstArea).value_or(Vector3(0)));
}

}
