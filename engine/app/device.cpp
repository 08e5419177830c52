/*
 * Answers questions about the machine, mostly by asking SDL at the moment of the call. A kind set
 * by playAs() takes the place of the one worked out from SDL's platform name, and isPhone() and
 * platformName() follow it because both go through playerKind(). The flag for a page on a phone
 * changes isPhone() alone.
 */
#include "engine/app/device.h"

#include "engine/graphics/Screen.h"

#include <SDL.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <optional>

namespace tess {

namespace {

constexpr std::pair<std::string_view, PlayerKind> kinds[] = {{"Windows", PlayerKind::windows},
                                                             {"iOS", PlayerKind::iphone},
                                                             {"Android", PlayerKind::android},
                                                             {"Emscripten", PlayerKind::browser}};

PlayerKind kindOfThisMachine() {
    for (auto [platform, kind] : kinds)
        if (platform == SDL_GetPlatform()) return kind;
    return PlayerKind::computer;
}

std::optional<PlayerKind> pretended;
bool isPageOnPhone = false;

}

PlayerKind playerKind() { return pretended.value_or(kindOfThisMachine()); }
void playAs(PlayerKind kind) { pretended = kind; }
bool isPhone() { return isPageOnPhone || playerKind() == PlayerKind::iphone || playerKind() == PlayerKind::android; }
void setPageOnPhone() { isPageOnPhone = true; }

std::string platformName() {
    // Searches the table backwards, from kind to name, so after playAs(PlayerKind::iphone) a
    // desktop answers "iOS". PlayerKind::computer has no row, and SDL's own name is the answer
    // then.
    const auto* known = std::ranges::find(kinds, playerKind(), &std::pair<std::string_view, PlayerKind>::second);
    return known == std::end(kinds) ? SDL_GetPlatform() : std::string(known->first);
}

std::string deviceModel() {
    std::string model;
    // Where this file doesn't exist, the read fails and leaves the model empty, which leads to the
    // platform's name below.
    std::getline(std::ifstream("/sys/class/dmi/id/product_name"), model);
    return model.empty() ? SDL_GetPlatform() : model;
}

std::string systemLanguage() {
    std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
    return preferred && preferred->language ? preferred->language : "en";
}

int graphicsMemory() {
    if (!screen().canDraw() || screen().isSoftware()) return 0;
    // SDL counts in MB: 8192 MB of system memory give 4096.
    return SDL_GetSystemRAM() / 2;    // graphics chips without memory of their own may use this much
}

void allowOrientation(Orientation orientation) {
    SDL_SetHint(SDL_HINT_ORIENTATIONS, orientation == Orientation::landscape ? "LandscapeLeft LandscapeRight" : "");
}

bool openAddress(const std::string& address) {
    bool isPage = address.starts_with("https://") || address.starts_with("http://");
    // Bytes of 128 and more fail whether char is signed or not: they are either negative or above
    // 126.
    bool isPlain = std::all_of(address.begin(), address.end(), [](char sign) { return sign > ' ' && sign < 127; });
    return isPage && isPlain && SDL_OpenURL(address.c_str()) == 0;
}

}
