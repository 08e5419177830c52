#pragma once

#include "game/server/PlayerAccount.h"
#include "game/server/PlayerGoods.h"

namespace tess {

// The record that the game server keeps for each player. GameParamsScript is the profile of this client's player.
struct PlayerProfile : PlayerAccount, PlayerGoods {};

}
