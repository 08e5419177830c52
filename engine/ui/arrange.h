#pragma once

#include "engine/ui/Length.h"

#include <functional>
#include <optional>
#include <vector>

// The rules by which widgets get their places, on plain numbers.
namespace tess {

struct Span {
    float low = 0;
    float length = 0;
};

// Along one axis of the rectangle around it. Without a length of its own a thing takes what the margins leave; with one
// it keeps to the low margin, else to the high one, else it stays where it is.
Span placeBetween(Span around, Length low, Length high, std::optional<float> length, float now);

enum class Align : uint8_t { left = 1, center = 2, right = 3 };
inline EnumNames enumNames(Align) { return {{"left", 1}, {"center", 2}, {"right", 3}}; }
// Of grids: by itself a column begins at the top, while what stands side by side is in the middle of its line.
enum class AlignY : uint8_t { automatic, top, middle, bottom };
inline EnumNames enumNames(AlignY) { return {{"auto", 0}, {"top", 1}, {"middle", 2}, {"bottom", 3}}; }

struct GridRules {
    int columns = 0;      // 0: all in one line
    Vector2 cell{0};      // 0: each line and column is as large as its contents
    bool even = false;    // the columns share the width evenly
    float gap = 0;
    Padding padding{};
    Align align = Align::left;
    AlignY alignY = AlignY::automatic;
};

struct GridItem {
    Vector2 size{0};            // the length that it would take
    bool fillsWidth = false;    // takes the width of its column
    bool fillsHeight = false;
    bool yields = false;    // can be narrower; its height depends on the width then
    float least = 0;        // but never than this
    float share = 0;        // of the space that is left over: of the width, in a single column of the height
};

struct GridLayout {
    std::vector<Rect> places;    // x right and y down from the upper left corner, each with its upper left corner
    Vector2 size{0};             // padding included
    float least = 0;             // the width of the parts that don't yield
};

inline constexpr float anyLength = std::numeric_limits<float>::infinity();

// `room` is the length for all parts; anyLength where the contents decide.
GridLayout arrange(const GridRules& rules, const std::vector<GridItem>& items, Vector2 room,
                   const std::function<float(size_t item, float width)>& heightAt);

}
