#pragma once

#include <functional>

// Dialogs that show new things to the player, one after the other. Outside of the main menu they wait until he is back
// there.
namespace tess::arrivals {

void show(std::function<void()> openDialog);
void openNext();    // called by ArrivalsScript while no such dialog is open

}
