#pragma once

#include "game/catalogue/FastInventar.h"
#include "game/server/PlayerAccount.h"
#include "game/server/PlayerGoods.h"
#include "game/server/ServerTime.h"

namespace tess {

class Json;

// Reads "r" of the login reply, a list whose order tells the meaning of its values. Throws when one is missing or malformed.
void readPlayerRecord(const Json& record, const ServerTime& now, PlayerAccount& account, PlayerGoods& goods);

// Reads "chars" of the login reply: the player's characters, each with appearance, experience and cards.
void readCharacters(const Json& characters, PlayerGoods& goods);

// Reads and writes "fi", the saved quick inventory: 11 slots, each with kind and number. Throws when a number doesn't fit.
List<FastInventar> readQuickInventory(std::string_view base64);
std::string writeQuickInventory(const List<FastInventar>& slots);

}
