#pragma once

#include <string>

namespace tess {

class Json;

// Answers of the server about clans. A broken answer throws and changes nothing.

// Takes the player's own clan, which is the "info" of an answer. A player without a clan has no "info".
void takeOwnClan(const Json& answer);

// The number of players who ask this player, the owner of a clan, to join.
int askingPlayers();
void setAskingPlayers(int count);

// The reason why the server refuses a change, in the player's language. Empty after a success.
std::string refusalIn(const Json& answer);

}
