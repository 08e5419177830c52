#pragma once

#include "engine/scene/Template.h"

#include <string_view>

namespace tess {

// Templates that can be created over the network, by name. Packs add theirs when they are loaded. The list outlives logouts.
void addNetworkTemplate(const Asset<Template>& made);
void addNetworkTemplates(const List<Asset<Template>>& made);
Asset<Template> findNetworkTemplate(std::string_view name);    // the first template of that name, or none

}
