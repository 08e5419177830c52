#pragma once

#include "engine/input/Input.h"

union SDL_Event;

// The one way into the program for everything a player does. Devices and the test driver call the same functions, at any
// time; what they tell is seen from the next beginFrame() on.
namespace tess::input::feed {

void key(Key key, bool down, bool repeated = false);    // mouse buttons are keys: feed::key(Key::Mouse0, true)
void text(const std::string& utf8);
void mouseMoved(Vector2 position, Vector2 motion);    // pixels, y up
void wheel(float notches);
void touchDown(int64_t finger, Vector2 position);    // any number that tells the fingers apart
void touchMoved(int64_t finger, Vector2 position);
void touchUp(int64_t finger);
void focusLost();    // releases everything

// Turns a device's event into the calls above; false when it is none of input.
bool sdl(const SDL_Event& event);

void screenSize(Vector2 pixels);
void beginFrame();
void reset();

}
