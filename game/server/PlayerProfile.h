#pragma once

#include "game/server/PlayerAccount.h"
#include "game/server/PlayerGoods.h"

namespace tess {

// What the server keeps for a player. GameParamsScript is the profile of the one who plays here.
struct PlayerProfile : PlayerAccount, PlayerGoods {};

}
