#pragma once

#include "services/gameserver/Database.h"

namespace tess {

// Makes the tables of a new file and brings those of an older one up to date.
void prepareTables(Database& database);

}
