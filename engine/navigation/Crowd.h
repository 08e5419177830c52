#pragma once

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/detour.h"

#include <recastnavigation/DetourCrowd.h>

namespace tess {

// The agents that walk on an open map.
struct NavigationMesh::Crowd {
    explicit Crowd(Asset<NavigationMap> map);
    ~Crowd() { dtFreeCrowd(crowd); }
    Crowd(const Crowd&) = delete;

    static const dtCrowdAgent& walkerOf(const NavigationAgent& agent) {
        return *current()->crowd_->crowd->getAgent(agent.slot_);
    }

    Asset<NavigationMap> map;
    dtCrowd* crowd;
};

}
