#pragma once

#include "engine/scene/Template.h"

namespace tess {

// Plays an item's sound, but not for states that a late joiner catches up with.
void playAt(const Component& item, const Asset<Template>& sound, float createdAt);
bool isBeginning(float createdAt);

}
