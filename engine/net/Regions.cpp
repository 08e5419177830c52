#include "engine/net/Regions.h"

#include "engine/base/Settings.h"

#include <algorithm>

namespace tess {

namespace {

constexpr const char* allCodes[] = {"eu", "us", "asia", "jp", "au", "usw", "sa", "cae", "kr", "in", "ru"};
constexpr const char* bestKey = "realtime.region";

}

std::span<const char* const> Regions::codes() { return allCodes; }

bool Regions::isEnabled(const std::string& code) const {
    auto place = std::find(std::begin(allCodes), std::end(allCodes), code) - std::begin(allCodes);
    return place < std::ssize(allCodes) && enabled_ >> place & 1;
}

std::string Regions::best() const { return settings().getText(bestKey); }
void Regions::setBest(const std::string& code) { settings().set(bestKey, code); }

void Regions::chooseBest() {
    if (!best().empty()) return;
    auto enabled = std::find_if(std::begin(allCodes), std::end(allCodes), [&](auto code) { return isEnabled(code); });
    if (enabled != std::end(allCodes)) setBest(*enabled);
}

}
