#pragma once

#include <string>

namespace tess {

// What the game asks of the machine that it runs on.
enum class PlayerKind { computer, windows, iphone, android, browser };
PlayerKind playerKind();
void playAs(PlayerKind kind);    // to try the controls of a phone on a desk
bool isPhone();                  // the player has fingers and nothing else, in the game or in a page
void setPageOnPhone();
std::string deviceModel();
std::string systemLanguage();    // two letters, "en" when it isn't known
int graphicsMemory();            // in MB, a guess where the system doesn't say; 0 when pictures are drawn in software

enum class Orientation { any, landscape };
void allowOrientation(Orientation orientation);    // matters on phones

// Shows a page in the player's browser. False for everything but http and https, and when there is no browser.
bool openAddress(const std::string& address);

}
