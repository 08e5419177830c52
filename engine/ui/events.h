#pragma once

#include "engine/input/Key.h"
#include "engine/scene/Object.h"

#include <optional>

// Turns the player's input into messages to the object under the pointer:
//     OnHover(on)  OnPress(down)  OnSelect(on)  OnClick  OnDoubleClick  OnTooltip(on)
//     OnDragStart  OnDrag(motion in pixels, y up)  OnDragEnd  OnDragOver(object)  OnDragOut(object)
//     OnScroll(notches)  OnKey(key)  OnText(text)
// Each component of the object with a method of that name gets them. A press belongs to the object that it went down on:
// that one gets the release, the drag, and the click when the pointer is still over it and did not drag. Dragging and
// scrolling go to the nearest object upwards that takes them, so a list moves by its rows.
namespace tess {
class Widget;
}

namespace tess::ui {

void runEvents();    // once a frame, all that happened since the last one

// The mouse or the finger of the running event.
struct Touch {
    int finger = mouse;
    Vector2 position{0};    // in pixels
    Vector2 motion{0};
    Vector2 way{0};    // since the press
    bool isDragging = false;
    Ref<Object> over;
    Ref<Object> pressed;
    static constexpr int mouse = -1;
};
const Touch& currentTouch();

Ref<Object> hovered();     // by the mouse
Ref<Object> selected();    // a press selects, one beside everything selects nothing
void select(Ref<Object> object);
bool isTyping();    // a text input has the focus: the game's own keys are mute

Ref<Object> objectAt(Vector2 pixels);
std::optional<Vector2> middleOf(const Widget& widget);    // in pixels; none when no camera shows it
void resetEvents();

bool takesPointer(const Type& component);    // it has one of the methods above

}
