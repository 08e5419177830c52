/*
 * Checks number formats and the placeholders that use them.
 */
#include "engine/base/format.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Format, Numbers) {
    struct Case {
        FormatArgument number;
        const char* form;
        const char* text;
    };
    // Halves round away from zero, and by the decimal digits as written: 2.675 gives 2.68,
    // although the nearest double lies just below it. A result of zero loses its minus sign, and X
    // shows a negative int as its 32 bits.
    const Case cases[] = {
        {7, "", "7"},
        {0.1f, "", "0.1"},
        {7, "00", "07"},
        {-7, "00", "-07"},
        {12.5, "0", "13"},
        {-0.4, "0", "0"},
        {2.675, "0.00", "2.68"},
        {0.15f, "0.0", "0.2"},
        {9.999, "F2", "10.00"},
        {5, "F2", "5.00"},
        {1.25, "0.#", "1.3"},
        {3.0, "0.#", "3"},
        {3.04, "0.0#", "3.04"},
        {42, "D6", "000042"},
        {1234567, "N0", "1,234,567"},
        {-123.456, "N1", "-123.5"},
        {1e15, "N0", "1,000,000,000,000,000"},
        {1e-300, "F2", "0.00"},
        {255, "X", "FF"},
        {255, "X4", "00FF"},
        {-1, "X", "FFFFFFFF"},
    };
    for (const Case& one : cases) EXPECT_EQ(formatNumber(one.number, one.form), one.text) << one.form;
    for (const char* bad : {"0.0.0", "Q", "F-1", "#", "{", "0.#0"})
        EXPECT_THROW(formatNumber(1, bad), std::invalid_argument) << bad;
}

TEST(Format, Placeholders) {
    EXPECT_EQ(formatText("{1:00}:{0} {0}", "a", 7), "07:a a");
    EXPECT_EQ(formatText("{0:0.00} {1:N0}", 0.5f, 1000u), "0.50 1,000");
    // What can't be filled stays as it stands: an index without an argument, an unknown form, an
    // unclosed brace. Doubled braces aren't an escape, so the inner {0} is still replaced.
    EXPECT_EQ(formatText("{1} {x} {0:Q} {} {{0}} {0", 5), "{1} {x} {0:Q} {} {5} {0");
}
