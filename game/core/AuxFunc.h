#pragma once

#include "engine/base/List.h"
#include "engine/base/Value.h"

#include <concepts>
#include <string>
#include <string_view>

namespace tess {

class AuxFunc {
public:
    // Draws a team at random: the smaller its value, the likelier it is. Teams with the value 0 are never drawn.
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
    static std::string_view Trimmed(std::string_view text);    // removes the blanks at both ends
    // Cuts the text into pieces of the given length. A shorter rest at the end is dropped.
    static List<std::string> Split(std::string_view text, int length);
    // Cuts the text at every separator. An empty text gives one empty piece. The pieces are valid as long as the text.
    static List<std::string_view> Pieces(std::string_view text, char separator);
    template<std::same_as<std::string> Passing>
    static void Pieces(Passing&& text, char separator) = delete;
};

}
