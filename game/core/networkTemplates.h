#pragma once

#include "engine/scene/Template.h"

#include <string_view>

namespace tess {

// What can be created over the network, by name. The packs add to it when they arrive; it outlives a logout, as they do.
void addNetworkTemplate(const Asset<Template>& made);
void addNetworkTemplates(const List<Asset<Template>>& made);
Asset<Template> findNetworkTemplate(std::string_view name);    // the first of that name; none when there is none

}
