#pragma once

#include "engine/base/Value.h"

#include <filesystem>

namespace tess {

// What players do, one JSON line an event. Without a file the events are dropped.
void openAnalytics(const std::filesystem::path& file);
void sendAnalytics(std::string_view event, const Table& details = {});    // numbers and texts

}
