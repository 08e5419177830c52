#include "engine/input/Key.h"

namespace tess {

const EnumNames& enumNames(Key) {
    static const EnumNames names = [] {
        EnumNames names{{"None", 0},        {"Backspace", 8},      {"Tab", 9},           {"Return", 13},
                        {"Escape", 27},     {"Space", 32},         {"Quote", 39},        {"Comma", 44},
                        {"Minus", 45},      {"Period", 46},        {"Slash", 47},        {"Semicolon", 59},
                        {"Equals", 61},     {"LeftBracket", 91},   {"Backslash", 92},    {"RightBracket", 93},
                        {"BackQuote", 96},  {"Delete", 127},       {"Up", 273},          {"Down", 274},
                        {"Right", 275},     {"Left", 276},         {"Insert", 277},      {"Home", 278},
                        {"End", 279},       {"PageUp", 280},       {"PageDown", 281},    {"RightShift", 303},
                        {"LeftShift", 304}, {"RightControl", 305}, {"LeftControl", 306}, {"RightAlt", 307},
                        {"LeftAlt", 308},   {"Mouse0", 323},       {"Mouse1", 324},      {"Mouse2", 325}};
        for (int digit = 0; digit < 10; ++digit) names.emplace_back(std::to_string(digit), 48 + digit);
        for (int letter = 0; letter < 26; ++letter) names.emplace_back(std::string(1, char('A' + letter)), 97 + letter);
        for (int number = 1; number <= 12; ++number) names.emplace_back("F" + std::to_string(number), 281 + number);
        return names;
    }();
    return names;
}

}
