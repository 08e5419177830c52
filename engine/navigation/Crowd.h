#pragma once

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/detour.h"

#include <recastnavigation/DetourCrowd.h>

#include <utility>
#include <vector>

namespace tess {

// The agents that walk on an open map.
struct NavigationMesh::Crowd {
    explicit Crowd(Asset<NavigationMap> map);
    ~Crowd() { dtFreeCrowd(crowd); }
    Crowd(const Crowd&) = delete;

    static const dtCrowdAgent& walkerOf(const NavigationAgent& agent) {
        return *current()->crowd_->crowd->getAgent(agent.slot_);
    }

    // A slot freed on a link isn't reused until the crossing ends; its next agent would be carried along.
    void remove(int slot) {
        if (crowd->getAgent(slot)->state == DT_CROWDAGENT_STATE_OFFMESH)
            crossing.push_back(slot);
        else
            crowd->removeAgent(slot);
    }
    void removeCrossed() {
        std::vector<int> left = std::exchange(crossing, {});
        for (int slot : left) remove(slot);
    }

    Asset<NavigationMap> map;
    dtCrowd* crowd;
    std::vector<int> crossing;    // agents without an owner, until they are over their link
};

}
