#pragma once

#include <string>

namespace tess {

// Facts about the machine on which the game runs.
enum class PlayerKind { computer, windows, iphone, android, browser };
PlayerKind playerKind();
void playAs(PlayerKind kind);    // lets a desktop try the controls of a phone
bool isPhone();                  // true when fingers are the player's only input, in the program or in a page
void setPageOnPhone();
std::string platformName();    // such as "Linux" or "Android"
std::string deviceModel();
std::string systemLanguage();    // two letters; "en" when the language isn't known
int graphicsMemory();            // in MB; a guess when the system doesn't say, 0 for the software renderer

enum class Orientation { any, landscape };
void allowOrientation(Orientation orientation);    // has an effect on phones only

// Shows a page in the player's browser. False for addresses other than http and https, and without a browser.
bool openAddress(const std::string& address);

}
