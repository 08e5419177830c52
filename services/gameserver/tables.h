#pragma once

#include "services/gameserver/Database.h"

namespace tess {

// Creates the tables of a new file, and brings the tables of an older file up to date.
void prepareTables(Database& database);

}
