#pragma once

namespace tess {

class Object;

// It is in the tree whose removal runs: nothing there wakes any more, and nothing leaves it.
bool isGoing(const Object& object);

}
