#pragma once

#include "engine/base/List.h"
#include "engine/base/Type.h"
#include "engine/base/WallClock.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace tess {

class DataUtils {
public:
    static DateTime UnixTimeStampToDateTime(double unixTimeStamp) { return DateTime::local(unixTimeStamp); }

    // Nothing but a number; else they throw std::invalid_argument.
    static int ParseInt(std::string_view text);
    static int64_t ParseLong(std::string_view text);
    // "3;100;7;2" is (3, 100), (7, 2). Throws std::invalid_argument when a number is bad or missing.
    static List<std::pair<int, int>> StringToKwp(std::string_view pairs);
    // The digits of a text: "RankName[12]" is 12. ":" counts as ten.
    static int IntParseFast(std::string_view text);

    // Extends a time until which something is owned, in seconds of the game clock. 1 means for ever; what is not owned
    // begins now.
    static int TimeAdd(int expiry, int seconds);
    static uint32_t TimeAdd(uint32_t expiry, uint32_t seconds);

    static int Median(List<int>& numbers);    // sorts them
    static std::string Join(const List<int>& numbers, char separator);
};

}
