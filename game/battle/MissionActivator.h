#pragma once

#include "game/rules/BattleListener.h"

namespace tess {

// What a map is like in one mission:
//     <MissionActivator mission="11" enableObjects="#Exit" disableObjects="#Gate"/>
class MissionActivator : public BattleListener {
    COMPONENT(MissionActivator, BattleListener)

public:
    int mission = 0;
    List<Ref<Object>> enableObjects, disableObjects;
    void battleBegan() override;
};

}
