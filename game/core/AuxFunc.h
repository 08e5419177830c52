#pragma once

#include "engine/base/List.h"
#include "engine/base/Value.h"

#include <concepts>
#include <string>
#include <string_view>

namespace tess {

class AuxFunc {
public:
    // One value for each team; the smaller a team's value, the likelier it is. Teams with 0 take no part.
    static int RandomSelectWithChance(const List<int>& values);
    static int SelectWithChance(const List<int>& values, float draw);    // draw: 0 to 1
};

class ArrayExtensions {
public:
    template<class T>
    static std::string Implode(const List<T>& items, std::string_view separator) {
        std::string text;
        for (const T& item : items) {
            if (&item != items.data()) text += separator;
            text += Value(item).toText();
        }
        return text;
    }
};

class StringExtensions {
public:
    static std::string_view Trimmed(std::string_view text);    // without the blanks around it
    // Pieces of that length; what is left over at the end is dropped.
    static List<std::string> Split(std::string_view text, int length);
    // Cut at every separator; an empty text is one empty piece. They last as long as the text.
    static List<std::string_view> Pieces(std::string_view text, char separator);
    template<std::same_as<std::string> Passing>
    static void Pieces(Passing&& text, char separator) = delete;
};

}
