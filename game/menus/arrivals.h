#pragma once

#include <functional>

// The dialogs that show the player what he has got. They open one after the other: at once in the main menu, else as soon as he is
// back there.
namespace tess::arrivals {

void show(std::function<void()> openDialog);
void openNext();    // ArrivalsScript calls this while no such dialog is open

}
