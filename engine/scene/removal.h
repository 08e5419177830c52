#pragma once

namespace tess {

class Object;

// True while the object's tree is being removed: nothing there wakes any more, and nothing leaves the tree.
bool isGoing(const Object& object);

}
