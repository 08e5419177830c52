#pragma once

#include "services/gameserver/GameServer.h"

namespace tess {

// Takes the commands of tests on standard input until its end.
void drive(GameServer& game);

}
