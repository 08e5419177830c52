#pragma once

#include "engine/graphics/Font.h"

#include <optional>
#include <string>
#include <string_view>

// Controls that are there for as long as they are called: from a component's gui() handler, in every frame, above
// everything else that is drawn.
//
//     void Console::gui() {
//         gui::setDepth(-6);
//         gui::box({0, 0, 600, 400});
//         gui::Area area({10, 10, 580, 380});
//         if (gui::button("Clear")) lines.clear();
//         gui::Scroll scroll(position);
//         for (const std::string& line : lines) gui::label(line);
//     }
//
// Rectangles are in pixels from the upper left corner of the screen, y down. Nothing runs without a display.
namespace tess::gui {

// These settings hold for the rest of the handler. Each handler starts with scale 1, depth 0, white, and the font Play.
void setScale(float x, float y);
void setDepth(int depth);      // lower ones are in front, also of other components
void setColor(Color color);    // of texts and pictures; boxes and buttons are tinted
void setFont(Asset<Font> font);

// The next control can be found by this name, and keeps its state when others come and go.
void name(Name name);
std::optional<Rect> placeOf(Name name);    // where it was drawn last, in pixels from the lower left corner

void label(const Rect& place, std::string_view text);
void box(const Rect& place, std::string_view text = {});
bool button(const Rect& place, std::string_view text);             // true when it was clicked
bool toggle(const Rect& place, bool on, std::string_view text);    // the new state
void picture(const Rect& place, const Asset<Texture>& texture);
void picture(const Asset<Texture>& texture);    // over the whole screen

// Without a rectangle they stand in an Area, one below the other or, in a Row, side by side. Stretched ones share the
// room that is left.
enum class Width : uint8_t { natural, stretched };
void label(std::string_view text);
bool button(std::string_view text, Width width = Width::stretched);
bool toggle(bool on, std::string_view text, Width width = Width::natural);
bool textField(std::string& text, Width width = Width::stretched);    // true when Return ends the typing
void takeKeyboard();    // the next text field gets what is typed, as if it had been clicked

class Part {
public:
    Part(const Part&) = delete;

protected:
    Part() = default;
    ~Part() = default;
};

class Area : Part {
public:
    explicit Area(const Rect& place);
    ~Area();
};

class Row : Part {
public:
    Row();
    ~Row();
};

// Takes the rest of its area. The position counts from the top; one past the end, such as the largest float, is the end.
class Scroll : Part {
public:
    explicit Scroll(Vector2& position);
    ~Scroll();
};

// A control lies there, in pixels from the lower left corner: what is behind it can't be touched.
bool covers(Vector2 pixels);

// The frame loop's side: asks all gui() handlers and draws what they show.
void run();

}
