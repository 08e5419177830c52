/*
 * Writes integers in base 64 and reads them back, using unsigned 32-bit values so that negative
 * numbers survive the round trip.
 */
#include "game/core/serverCodes.h"

#include "services/gameserver/protocol.h"

#include <cstdint>

namespace tess {

namespace {

constexpr std::string_view digits = protocol::codeDigits;

}

std::string GetServerCode(int number, int width) {
    std::string code;
    // The test for an empty code gives 0 its one digit. 65 becomes the digits 1 and 1, and −1
    // takes six digits.
    for (auto rest = static_cast<uint32_t>(number); rest || code.empty(); rest /= digits.size())
        code.insert(0, 1, digits[rest % digits.size()]);
    if (static_cast<int>(code.size()) < width) code.insert(0, width - code.size(), digits[0]);
    return code;
}

int DecodeServerCode(std::string_view code) {
    uint32_t value = 0;
    for (char digit : code) {
        size_t found = digits.find(digit);
        // The unsigned sum wraps around, so an unknown character takes one from the value without
        // a signed overflow.
        value = value * 64 + (found == std::string_view::npos ? ~0u : static_cast<uint32_t>(found));
    }
    return static_cast<int>(value);
}

}
