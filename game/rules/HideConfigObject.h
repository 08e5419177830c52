#pragma once

#include "game/rules/GameTypeConfigObject.h"

namespace tess {

// What the infection is tuned with.
class HideConfigObject : public GameTypeConfigObject {
    RECORD(HideConfigObject, GameTypeConfigObject)

public:
    int moneyforkillplayer = 25, moneyforkillzombie = 100;
};

}
