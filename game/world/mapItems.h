#pragma once

#include "engine/scene/Template.h"

namespace tess {

// Who comes late to a battle finds the map as it is by then, without the noise of all that has happened there.
void playAt(const Component& item, const Asset<Template>& sound, float createdAt);
bool isBeginning(float createdAt);

}
