#pragma once

#include "game/core/GameType.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Switches its object on in battles of one game type, and off in all others. Maps for several game types use it:
//     <OnlyInMode gameType="dominating"/>
class OnlyInMode : public BattleListener {
    COMPONENT(OnlyInMode, BattleListener)

public:
    GameType gameType = GameType::none;
    void battleBegan() override;
};

}
