/*
 * Lets handlers show controls through plain functions that all work on the one current Pass. A
 * click is answered at once, from where controls lay in the last frame. Area, Row and Scroll open
 * a container when made and close it when destroyed, so C++ scopes give the nesting. `run` leads a
 * frame: begin, the handlers, end, and then the drawing.
 */
#include "engine/gui/Gui.h"

#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/drawing.h"
#include "engine/gui/Pass.h"
#include "engine/scene/World.h"

namespace tess::gui {

namespace {

Pass& pass() { return Pass::current(); }

}

void setScale(float x, float y) { pass().scale = {x, y}; }
void setDepth(int depth) { pass().depth = depth; }
void setColor(Color color) { pass().color = color; }
void setFont(Asset<Font> font) { pass().font = std::move(font); }

void name(Name name) { pass().nextName = name; }
std::optional<Rect> placeOf(Name name) { return pass().placeOf(name); }
bool covers(Vector2 pixels) { return pass().covers(pixels); }

void label(const Rect& place, std::string_view text) { pass().add(Item::Kind::label, place, text); }
void box(const Rect& place, std::string_view text) { pass().add(Item::Kind::box, place, text); }
bool button(const Rect& place, std::string_view text) {
    return pass().isClicked(pass().add(Item::Kind::button, place, text));
}

static bool toggled(Item& item, bool on) {
    // A click flips the state: on and clicked gives off.
    item.on = on != pass().isClicked(item);
    return item.on;
}

bool toggle(const Rect& place, bool on, std::string_view text) {
    return toggled(pass().add(Item::Kind::toggle, place, text), on);
}

void picture(const Rect& place, const Asset<Texture>& texture) {
    if (texture) pass().add(Item::Kind::picture, place).texture = texture;
}

void picture(const Asset<Texture>& texture) {
    // Dividing by the scale cancels the later multiplication, so the picture fills the screen at
    // any scale.
    picture({0, 0, float(screen().width()) / pass().scale.x, float(screen().height()) / pass().scale.y}, texture);
}

void label(std::string_view text) { pass().add(Item::Kind::label, text, Width::natural); }
bool button(std::string_view text, Width width) { return pass().isClicked(pass().add(Item::Kind::button, text, width)); }
bool toggle(bool on, std::string_view text, Width width) { return toggled(pass().add(Item::Kind::toggle, text, width), on); }

void takeKeyboard() { pass().nextFieldTypes = true; }

// The text comes from the keyboard on the screen or from a real one, so phones can type, too.
bool textField(std::string& text, Width width) {
    // This reference holds only until the next item is added, since the items lie in a vector.
    Item& item = pass().add(Item::Kind::field, text, width);
    // The exchange comes first, so the first field after `takeKeyboard` uses the request up,
    // clicked or not.
    const bool isWanted = std::exchange(pass().nextFieldTypes, false) || pass().isClicked(item);
    if (isWanted && pass().typing != item.id) {
        pass().keyboard = input::openKeyboard(text);
        pass().typing = item.id;
    }
    if (pass().typing != item.id) return false;
    const input::ScreenKeyboard& keyboard = *pass().keyboard;
    // A press anywhere but on the field ends the typing.
    if (keyboard.open() && input::pointer().pressed && !pass().isHot(item)) input::closeKeyboard();
    // The item was made with the old text, so it gets the new one as well. After a cancel the
    // caller's text stays.
    if (!keyboard.cancelled()) item.text = text = keyboard.text();
    item.on = keyboard.open();
    // The pass still holds the keyboard, so `done` can be asked after this.
    if (!keyboard.open()) pass().typing = 0;
    return keyboard.done();
}

Area::Area(const Rect& place) { pass().open(Container::Kind::area, place); }
Area::~Area() { pass().close(); }
Row::Row() { pass().open(Container::Kind::row, pass().room()); }
Row::~Row() { pass().close(); }
Scroll::Scroll(Vector2& position) { pass().open(Container::Kind::scroll, pass().room(), &position); }
Scroll::~Scroll() { pass().close(); }

void run() {
    if (!screen().canDraw()) return;
    pass().begin();
    world().runGui([] { pass().beginHandler(); });
    drawInPixels(pass().end());
}

}
