#pragma once

#include <functional>

namespace tess {

struct FastInventarCnt;

// What the player gets is shown to him, one thing after the other: at once in the main menu, else as soon as he is back there.
namespace arrivals {

void show(std::function<void()> openDialog);
void show(const FastInventarCnt& thing);
void update();    // once a frame of the main menu

}

}
