#include "engine/base/analytics.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/WallClock.h"

#include <fstream>

namespace tess {

namespace {

std::ofstream& output() {
    static std::ofstream output;
    return output;
}

Json asJson(const Value& value) {
    return std::visit(
        [&](const auto& plain) {
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(plain)>>)
                return Json(plain);
            else
                return Json(value.toText());
        },
        value.data());
}

}

void openAnalytics(const std::filesystem::path& file) {
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    output() = std::ofstream(file, std::ios::app);
    if (!output()) logWarning("no analytics: " + file.string() + " can't be written");
}

void sendAnalytics(std::string_view event, const Table& details) {
    if (!output().is_open()) return;
    Json written = Json::object();
    for (const auto& [key, value] : details) written.set(key, asJson(value));
    Json line =
        Json::object({{"time", DateTime::utcNow().text("yyyy-MM-ddTHH:mm:ssZ")}, {"event", event}, {"details", written}});
    output() << line.write() << std::endl;
}

}
