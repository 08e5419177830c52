#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Through which a client changes the map for everybody in the battle, itself included.
class MapHub : public Component {
    COMPONENT(MapHub, Component)

public:
    virtual void ChangeItemState(int item, int state) = 0;       // the item hears ChangeItemState(state)
    virtual void SetAAParameters(int area, int status) = 0;      // switches an action area
    virtual void CreateLaser(int16_t point, int16_t lookTarget) = 0;
    virtual void TransportDead(int place) = 0;                   // the vehicle that came from this place of the map
    virtual void MonsterDead(int place) = 0;                     // the same for a monster
    virtual Ref<Object> SpawnMonster(const std::string& name, Vector3 position, float yaw) = 0;    // on the master
};

}
