#include "engine/navigation/NavigationAgent.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/navigation/Crowd.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float placeRadius = 1;    // from the mesh, or from what of it lies below
constexpr float deepestFall = 64;
constexpr float destinationRadius = 5;    // from the mesh, for where it goes

bool isSearching(const dtCrowdAgent& agent) {
    return agent.targetState == DT_CROWDAGENT_TARGET_REQUESTING ||
           agent.targetState == DT_CROWDAGENT_TARGET_WAITING_FOR_QUEUE ||
           agent.targetState == DT_CROWDAGENT_TARGET_WAITING_FOR_PATH;
}

Vector3 vector(const float* from) { return {from[0], from[1], from[2]}; }

// The ground below a position that may be in the air.
std::optional<Vector3> groundAt(const NavigationMap& map, Vector3 position) {
    for (float fall = 0; fall < deepestFall; fall += placeRadius) {
        if (auto ground = map.nearest(position - up * fall, placeRadius)) return ground;
    }
    return {};
}

}

void NavigationAgent::describe(Describe<NavigationAgent>& agent) {
    agent.field("speed", &NavigationAgent::speed)
        .field("acceleration", &NavigationAgent::acceleration)
        .field("turnSpeed", &NavigationAgent::turnSpeed)
        .field("radius", &NavigationAgent::radius)
        .field("height", &NavigationAgent::height)
        .field("stoppingDistance", &NavigationAgent::stoppingDistance)
        .field("updatePosition", &NavigationAgent::updatePosition)
        .field("updateRotation", &NavigationAgent::updateRotation);
}

void NavigationAgent::enabled() { place(transform().position()); }

void NavigationAgent::disabled() {
    leave();
    wants_ = false;
}

// On and off the mesh

bool NavigationAgent::isReady(const char* call) const {
    if (isOnMesh()) return true;
    logError(path() + ": " + call + " needs an agent that is enabled and on the navigation mesh");
    return false;
}

void NavigationAgent::place(Vector3 position) {
    Ref<NavigationMesh> mesh = NavigationMesh::current();
    if (!mesh || !mesh->crowd_) return;
    auto ground = groundAt(*mesh->map(), position);
    if (!ground) return;
    leave();
    dtCrowdAgentParams params{};
    slot_ = mesh->crowd_->crowd->addAgent(&ground->x, &params);
    if (!isOnMesh()) logError(path() + ": there are too many agents");
}

void NavigationAgent::leave() {
    if (isOnMesh()) NavigationMesh::current()->crowd_->remove(slot_);
    slot_ = -1;
}

Vector3 NavigationAgent::simulatedPosition() const {
    return isOnMesh() ? vector(NavigationMesh::Crowd::walkerOf(*this).npos) : transform().position();
}

void NavigationAgent::setSimulatedPosition(Vector3 position) {
    if (!isReady("setSimulatedPosition")) return;
    NavigationMesh::Crowd& crowd = *NavigationMesh::current()->crowd_;
    auto ground = groundAt(*crowd.map, position);
    if (!ground) return;
    // Bots write every frame where they are, so a small step keeps the way, also along an edge that holds the agent back.
    dtCrowdAgent& walker = *crowd.crowd->getEditableAgent(slot_);
    if (walker.state == DT_CROWDAGENT_STATE_WALKING) {
        constexpr float close = 0.3f;
        walker.corridor.movePosition(&ground->x, crowd.map->mesh().query.get(), crowd.crowd->getFilter(0));
        Vector3 reached = vector(walker.corridor.getPos());
        std::copy_n(&reached.x, 3, walker.npos);
        if (glm::distance(reached, *ground) < close) return;
    }
    bool goes = hasPath() || isPathPending();
    place(*ground);
    wants_ = goes;
}

Vector3 NavigationAgent::velocity() const {
    return isOnMesh() ? vector(NavigationMesh::Crowd::walkerOf(*this).vel) : Vector3(0);
}

// Its way

void NavigationAgent::setDestination(Vector3 destination) {
    if (!isReady("setDestination") || (destination == destination_ && (hasPath() || isPathPending()))) return;
    destination_ = destination;
    wants_ = true;
}

void NavigationAgent::setStopped(bool stopped) {
    if (isReady(stopped ? "stop" : "resume")) stopped_ = stopped;
}

bool NavigationAgent::isPathPending() const {
    return isOnMesh() && (wants_ || isSearching(NavigationMesh::Crowd::walkerOf(*this)));
}

bool NavigationAgent::hasPath() const {
    return isOnMesh() && NavigationMesh::Crowd::walkerOf(*this).targetState == DT_CROWDAGENT_TARGET_VALID;
}

float NavigationAgent::remainingDistance() const {
    if (isPathPending()) return INFINITY;
    if (!hasPath()) return 0;
    const dtCrowdAgent& walker = NavigationMesh::Crowd::walkerOf(*this);
    constexpr int mostCorners = 64;
    Vector3 corners[mostCorners];
    int count = 0;
    const dtPathCorridor& corridor = walker.corridor;
    NavigationMesh::current()->map()->mesh().query->findStraightPath(walker.npos, corridor.getTarget(), corridor.getPath(),
                                                                     corridor.getPathCount(), &corners[0].x, nullptr,
                                                                     nullptr, &count, mostCorners);
    float distance = 0;
    for (int i = 1; i < count; ++i) distance += glm::distance(corners[i - 1], corners[i]);
    return distance;
}

std::vector<Vector3> NavigationAgent::corners() const {
    std::vector<Vector3> found;
    if (!hasPath()) return found;
    const dtCrowdAgent& walker = NavigationMesh::Crowd::walkerOf(*this);
    for (int i = 0; i < walker.ncorners; ++i) found.push_back(vector(&walker.cornerVerts[i * 3]));
    return found;
}

// Before a step of the crowd: what it wants now.
void NavigationAgent::steer() {
    NavigationMesh::Crowd& crowd = *NavigationMesh::current()->crowd_;
    const dtCrowdAgent& walker = NavigationMesh::Crowd::walkerOf(*this);
    // The game may set a moving destination every frame; a search that runs is not begun anew.
    if (wants_ && !isSearching(walker)) {
        auto goal = crowd.map->mesh().nearest(destination_, destinationRadius);
        if (goal.polygon)
            crowd.crowd->requestMoveTarget(slot_, goal.polygon, &goal.point.x);
        else
            crowd.crowd->resetMoveTarget(slot_);
        wants_ = false;
    }
    stands_ = stopped_ || (stoppingDistance > 0 && hasPath() && remainingDistance() <= stoppingDistance);
    // The crowd looks at the first few agents that it finds in the range, not at the nearest.
    bool isCrowded = walker.nneis == DT_CROWDAGENT_MAX_NEIGHBOURS;
    dtCrowdAgentParams params{};
    params.radius = radius;
    params.height = height;
    params.maxAcceleration = acceleration;
    params.maxSpeed = stands_ ? 0 : speed;
    params.collisionQueryRange = radius * (isCrowded ? 2.5f : 12);
    params.pathOptimizationRange = radius * 30;
    params.separationWeight = isCrowded ? 8 : 2;
    params.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_SEPARATION | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
    // Avoidance also keeps agents off walls, so a lone agent would circle in front of narrow corners.
    if (walker.nneis > 0) params.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
    crowd.crowd->updateAgentParameters(slot_, &params);
}

// An agent that stands steps aside for agents that press against it on their way.
void NavigationAgent::makeRoom() {
    constexpr float touch = 0.1f, pace = 1.5f;    // metres, and metres a second
    dtCrowd& crowd = *NavigationMesh::current()->crowd_->crowd;
    const dtCrowdAgent& self = NavigationMesh::Crowd::walkerOf(*this);
    Vector3 aside{0};
    for (int i = 0; i < self.nneis; ++i) {
        const dtCrowdAgent& other = *crowd.getAgent(self.neis[i].idx);
        const Vector3 way = vector(other.dvel), between = vector(self.npos) - vector(other.npos);
        const float reach = radius + other.params.radius + touch;
        if (glm::length(way) < 0.5f || glm::length(between) > reach || glm::dot(way, between) <= 0) continue;
        const Vector3 right = glm::normalize(glm::cross(up, way));
        aside += glm::dot(right, between) < 0 ? -right : right;
    }
    if (glm::length(aside) > 0.1f) setSimulatedPosition(vector(self.npos) + glm::normalize(aside) * pace * frameTime());
}

// After it.
void NavigationAgent::follow() {
    if (stands_) makeRoom();
    if (updatePosition) transform().setPosition(simulatedPosition());
    Vector3 way = velocity();
    way.y = 0;
    if (updateRotation && glm::length(way) > 0.1f)
        transform().setRotation(rotateTowards(transform().rotation(), lookRotation(way), turnSpeed * frameTime()));
}

}
