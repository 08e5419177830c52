#pragma once

#include "engine/base/Value.h"

#include <string_view>

namespace tess {

enum class PlatformType { Mobile, PC, Web };

struct TessApp {
    static bool isWebPlayer();
    static PlatformType detectPlatform();    // all desktops but one count as Web
};

struct TessAnalytics {
    static void SendStat(std::string_view event, const Table& details = {});
    static void SendStat(std::string_view event, int value);         // as "t"
    static void SendStatCount(std::string_view event, int count);    // as "cnt"
};

}
