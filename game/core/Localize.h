#pragma once

#include "game/core/LocalizeKeys.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace tess {

// Texts by number. The last texts may be missing in a locale file; they are empty then.
class TextRow : public std::vector<std::string> {
public:
    using std::vector<std::string>::vector;
    const std::string& operator[](size_t index) const;
};

// All texts that the client shows, in the player's language.
class Localize {
public:
#define TEXT(key) static inline std::string key;
#define ROW(key) static inline TextRow key;
    LOCALIZE_TEXTS(TEXT)
    LOCALIZE_ROWS(ROW)
#undef TEXT
#undef ROW

    // Finds the text of a key. The key may be a field's name, "RankName[3]", or an extra key of the locale file. An unknown
    // key is returned as it is.
    static std::string T(const std::string& key);
    static std::string T(const std::string& key, const std::string& otherwise);

    // The extra texts, and the texts that T has looked up.
    static const std::unordered_map<std::string, std::string>& hash() { return hash_; }

private:
    friend class LocalizeUtils;
    static inline std::unordered_map<std::string, std::string> hash_;
};

class LocalizeUtils {
public:
    // Reads a header line and then "key;value" lines. Fields without such a line keep their value.
    static void load(std::string_view localeText);
    static std::string extractString(std::string_view part);
};

struct LocaleTypes {
    static constexpr const char* Unknown = "Unknown";
    static constexpr const char* EN = "en_US";
    static constexpr const char* RU = "ru_RU";
};

}
