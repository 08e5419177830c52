/*
 * Runs a Detour crowd over the map of the one navigation mesh that is current. Enabling the
 * component, or giving it a map while it is live, builds a new crowd and places the live agents in
 * it. In every update the agents steer, the crowd moves them a step, and then they follow their
 * places in it.
 */
#include "engine/navigation/NavigationMesh.h"

#include "engine/navigation/Crowd.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/bake.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

namespace tess {

namespace {

constexpr int mostAgents = 256;
constexpr float widestAgent = 1;
constexpr LayerMask scenery = layerBit(0) | layerBit(8);

Ref<NavigationMesh> theMesh;

}

// Detour keeps only a bare pointer to the mesh, so the map is held here for as long as the crowd.
NavigationMesh::Crowd::Crowd(Asset<NavigationMap> opened) : map(std::move(opened)), crowd(dtAllocCrowd()) {
    crowd->init(mostAgents, widestAgent, map->mesh().mesh.get());
    // Agents look at few directions when they evade each other; a hundred of them must not cost a frame.
    dtObstacleAvoidanceParams evading = *crowd->getObstacleAvoidanceParams(0);
    evading.velBias = 0.5f;
    evading.adaptiveDivs = 5;
    evading.adaptiveRings = 2;
    evading.adaptiveDepth = 1;
    crowd->setObstacleAvoidanceParams(0, &evading);
}

void NavigationMesh::describe(Describe<NavigationMesh>& mesh) {
    mesh.property("map", &NavigationMesh::map, &NavigationMesh::setMap);
}

NavigationMesh::NavigationMesh() = default;
NavigationMesh::~NavigationMesh() = default;

Ref<NavigationMesh> NavigationMesh::current() { return theMesh; }

void NavigationMesh::setMap(Asset<NavigationMap> map) {
    map_ = std::move(map);
    if (isLive()) open();
}

void NavigationMesh::enabled() {
    theMesh = *this;
    open();
}

void NavigationMesh::start() {
    if (map_) return;
    std::vector<Object*> objects;
    for (const Ref<Object>& object : world().topLevel()) objects.push_back(object.get());
    // setMap opens the crowd as well, so the agents get their places here.
    setMap(bake(groundOf(objects, scenery)));
}

void NavigationMesh::disabled() {
    close();
    // Another mesh may have been enabled since and taken over; it must stay current.
    if (theMesh == *this) theMesh = nullptr;
}

void NavigationMesh::open() {
    // The old slots mean nothing in a new crowd, so they are given up first, also when no map
    // follows.
    close();
    if (!map_) return;
    crowd_ = std::make_unique<Crowd>(map_);
    for (const Ref<NavigationAgent>& agent : world().all<NavigationAgent>()) {
        if (agent->isLive()) agent->place(agent->transform().position());
    }
}

void NavigationMesh::close() {
    if (!crowd_) return;
    // Agents that are being switched off together with the mesh lose their slots as well.
    for (const Ref<NavigationAgent>& agent : world().all<NavigationAgent>(true)) agent->slot_ = -1;
    crowd_.reset();
}

void NavigationMesh::update() {
    if (!crowd_ || frameTime() <= 0) return;
    std::vector<Ref<NavigationAgent>> agents = world().all<NavigationAgent>();
    // The same filtered list steers and follows, with the crowd's step in between.
    std::erase_if(agents, [](const Ref<NavigationAgent>& agent) { return !agent->isOnMesh(); });
    for (const Ref<NavigationAgent>& agent : agents) agent->steer();
    crowd_->crowd->update(frameTime(), nullptr);
    crowd_->removeCrossed();
    for (const Ref<NavigationAgent>& agent : agents) agent->follow();
}

std::optional<Vector3> navigation::sample(Vector3 point, float radius, uint32_t areas) {
    Ref<NavigationMesh> mesh = NavigationMesh::current();
    if (!mesh || !mesh->map()) return {};
    return mesh->map()->nearest(point, radius, areas);
}

}
