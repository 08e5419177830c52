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

    // The text must be a number and nothing else; otherwise they throw std::invalid_argument.
    static int ParseInt(std::string_view text);
    static int64_t ParseLong(std::string_view text);
    // Reads "3;100;7;2" as (3, 100), (7, 2). Throws std::invalid_argument when a number is bad or missing.
    static List<std::pair<int, int>> StringToKwp(std::string_view pairs);
    // Reads the digits of a text: "RankName[12]" gives 12. A ":" counts as ten.
    static int IntParseFast(std::string_view text);

    // Extends the time until which a thing is owned, in seconds of the game clock. The value 1 means for ever. For a thing
    // that isn't owned the time begins now.
    static int TimeAdd(int expiry, int seconds);
    static uint32_t TimeAdd(uint32_t expiry, uint32_t seconds);

    static int Median(List<int>& numbers);    // sorts the numbers
    static std::string Join(const List<int>& numbers, char separator);
};

}
