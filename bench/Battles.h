#pragma once

#include <string>

namespace tess::bench {

// A player's game at its usual settings in battles of many types, with eleven others who fight. Prints the frames that took too
// much processor time. With a word, only battles are played whose names hold it. Alone with bots, the result hardly depends on
// what else the machine does.
int playBattles(double minutes, const std::string& word, bool isAlone);
int joinBattle(const std::string& server, const std::string& settings, const std::string& name);    // as one of the others

}
