#pragma once

#include "engine/base/Value.h"

#include <filesystem>

namespace tess {

// Writes events of the game, one line of JSON for each. Without a file the events are dropped.
void openAnalytics(const std::filesystem::path& file);
void sendAnalytics(std::string_view event, const Table& details = {});    // `details` may hold numbers and texts

}
