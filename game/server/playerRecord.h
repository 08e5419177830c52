#pragma once

#include "game/catalogue/FastInventar.h"
#include "game/server/PlayerAccount.h"
#include "game/server/PlayerGoods.h"
#include "game/server/ServerTime.h"

namespace tess {

class Json;

// "r" of the login reply: values whose meaning goes by their place. Throws when one is missing or malformed.
void readPlayerRecord(const Json& record, const ServerTime& now, PlayerAccount& account, PlayerGoods& goods);

// "chars": the characters that he owns, each with his look, experience and cards.
void readCharacters(const Json& characters, PlayerGoods& goods);

// "fi", and the record that saves it: 11 slots, each its kind and its number. Throws when a number doesn't fit.
List<FastInventar> readQuickInventory(std::string_view base64);
std::string writeQuickInventory(const List<FastInventar>& slots);

}
