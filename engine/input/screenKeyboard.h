#pragma once

#include <string>

// The keyboard that a phone shows on its screen. Pages have their own file for it.
namespace tess::input {

bool hasScreenKeyboard();
void showScreenKeyboard(const std::string& text);    // what the player goes on with
void hideScreenKeyboard();
bool isScreenKeyboardShown();

}
