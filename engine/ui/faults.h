#pragma once

#include <string>
#include <vector>

namespace tess {

class Object;

// Names what a player would complain about in the live widgets at and below that object: texts that are cut off, too small or
// on top of another, and controls that are too small for a finger, leave the screen or lie on others. Widgets behind a dialog
// don't count, nor does what a list has scrolled away.
std::vector<std::string> layoutFaults(const Object& object);

}
