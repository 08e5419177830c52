#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Changes the map for all members of the battle, including this client.
class MapHub : public Component {
    COMPONENT(MapHub, Component)

public:
    virtual void ChangeItemState(int item, int state) = 0;     // calls ChangeItemState(state) of the item
    virtual void SetAAParameters(int area, int status) = 0;    // switches an action area
    virtual void CreateLaser(int16_t point, int16_t lookTarget) = 0;
    virtual void TransportDead(int place) = 0;    // frees the vehicle's respawn point
    virtual void MonsterDead(int place) = 0;      // frees the monster's respawn point
    virtual Ref<Object> SpawnMonster(const std::string& name, Vector3 position, float yaw) = 0;    // called on the master
};

}
