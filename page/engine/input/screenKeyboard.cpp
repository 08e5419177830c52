#include "engine/input/screenKeyboard.h"

#include "engine/app/device.h"

#include <emscripten.h>

// A phone shows its keyboard for fields of the page alone, so game.js has one. The text in it comes back through typed().
namespace tess::input {

namespace {

EM_JS(void, showField, (const char* text), { showKeyboard(UTF8ToString(text)); });
EM_JS(void, hideField, (), { hideKeyboard(); });

}

bool hasScreenKeyboard() { return isPhone(); }
void showScreenKeyboard(const std::string& text) { showField(text.c_str()); }
void hideScreenKeyboard() { hideField(); }
bool isScreenKeyboardShown() { return false; }    // the page tells when it goes

}
