#pragma once

#include <string>

namespace tess {

class Json;

// What the server says of the player's own clan. A broken answer throws and changes nothing.

// Answers about clans hold the one that the player is in as "info". Without it he is in none.
void takeOwnClan(const Json& answer);

// Why the server refuses a change, in the player's language. Empty when the change is made.
std::string refusalIn(const Json& answer);

}
