#pragma once

#include "engine/base/Value.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string_view>

namespace tess {

// A text that may be missing. A missing text differs from an empty one.
using MaybeText = std::optional<std::string_view>;

// Reads numbers from texts of the server and of locale files. A bad text gives the default value. The device's language
// doesn't matter: "." is the only decimal separator, and "," separates groups.
class TryConvert {
public:
    static int ToInt32(MaybeText text, int otherwise = 0);        // also reads "12.7", rounded towards zero
    static int ToInt(MaybeText text, int otherwise = 0);          // whole numbers only; a missing text gives 0
    static int HexToInt32(MaybeText text, int otherwise = 0);     // "FFFFFFFF" and "0xffffffff" are -1
    static float ToFloat(MaybeText text, float otherwise = 0);    // a missing text gives 0
    static double ToDouble(MaybeText text);
    static int16_t ToInt16(int64_t number) { return static_cast<int16_t>(number); }    // the low 16 bits

    // Reads whole numbers and floats; every other kind of value gives 0.
    static int ToInt32(const std::same_as<Value> auto& value) { return wholeOf(value); }
    static float ToFloat(const std::same_as<Value> auto& value) { return numberOf(value); }

private:
    static int wholeOf(const Value& value);
    static float numberOf(const Value& value);
};

}
