#include "game/menus/QuitOnEscapeOrBack.h"

#include "engine/app/App.h"
#include "engine/input/Input.h"

namespace tess {

void QuitOnEscapeOrBack::describe(Describe<QuitOnEscapeOrBack>&) {}

void QuitOnEscapeOrBack::update() {
    if (input::pressed(Key::Escape)) App::current().quit();
}

}
