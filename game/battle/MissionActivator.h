#pragma once

#include "game/rules/BattleListener.h"

namespace tess {

// Changes a map for one mission:
//     <MissionActivator mission="11" enableObjects="#Exit" disableObjects="#Gate"/>
class MissionActivator : public BattleListener {
    COMPONENT(MissionActivator, BattleListener)

public:
    int mission = 0;
    List<Ref<Object>> enableObjects, disableObjects;
    void battleBegan() override;
};

}
