#pragma once

#include "engine/base/Value.h"

#include <string_view>

namespace tess {

enum class PlatformType { Mobile, PC, Web };

struct TessApp {
    static bool isWebPlayer();
    static PlatformType detectPlatform();    // all desktops but one count as Web
};

struct TessQuality {
    static constexpr int LOW = 0;
    static constexpr int HI = 2;
};

struct TessScreen {
    // The game leaves the cursor alone: it is captured with the mouse.
    static bool lockCursor() { return false; }
    static void setLockCursor(bool) {}
};

struct TessAnalytics {
    static void SendStat(std::string_view event, const Table& details = {});
    static void SendStat(std::string_view event, int value);         // as "t"
    static void SendStatCount(std::string_view event, int count);    // as "cnt"
};

}
