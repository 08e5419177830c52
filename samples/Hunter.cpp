/*
 * Steers an agent towards a moving prey by setting its goal again every 0.1 to 0.3 seconds.
 * Between these, update() passes the agent's real speed to the animator.
 */
#include "samples/Hunter.h"

#include "engine/base/Random.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/scene/Object.h"

namespace tess::samples {

void Hunter::describe(Describe<Hunter>& hunter) { hunter.field("prey", &Hunter::prey).field("line", &Hunter::line); }

void Hunter::start() { startRoutine(think()); }

Routine Hunter::think() {
    for (;;) {
        Vector3 goal = prey->transform().position();
        Ref<NavigationAgent> agent = get<NavigationAgent>();
        if (agent->isOnMesh()) agent->setDestination(goal);
        if (line) {
            // This path is worked out apart from the agent's own and serves the line alone. It is
            // lifted by 0.1 above the ground, and with fewer than two corners the line is hidden.
            std::vector<Vector3> way = NavigationMesh::current()->map()->path(transform().position(), goal);
            for (Vector3& corner : way) corner += up * 0.1f;
            line->setEnabled(way.size() > 1);
            if (way.size() > 1) line->points = std::move(way);
        }
        co_await seconds(randomFloat(0.1f, 0.3f));
    }
}

void Hunter::update() {
    float speed = glm::length(get<NavigationAgent>()->velocity());
    Ref<Animator> animator = get<Animator>();
    animator->setFloat("Speed", speed);
    animator->setFloat("Z", speed);
}

}
