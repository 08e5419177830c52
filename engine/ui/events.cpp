#include "engine/ui/events.h"

#include "engine/base/Clock.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/ui/EventListener.h"
#include "engine/ui/KeyNavigation.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Tooltip.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/screen.h"

#include <array>
#include <unordered_map>

namespace tess::ui {

namespace {

const Name onHover = "OnHover", onPress = "OnPress", onSelect = "OnSelect", onClick = "OnClick",
           onDoubleClick = "OnDoubleClick", onTooltip = "OnTooltip", onDragStart = "OnDragStart", onDrag = "OnDrag",
           onDragEnd = "OnDragEnd", onDragOver = "OnDragOver", onDragOut = "OnDragOut", onScroll = "OnScroll",
           onKey = "OnKey", onText = "OnText";

constexpr float doubleClickSeconds = 0.35f;
constexpr float tooltipSeconds = 0.5f;
// A hand is less steady than a mouse. Parts of the screen's height.
constexpr float mouseThreshold = 0.008f, fingerThreshold = 0.016f;

struct Tracked : Touch {
    Ref<Object> hovered;       // the object that was told so
    Ref<Object> dragTarget;    // the object that gets the drag
    float since = 0;           // the press, or the time that the mouse rests
    bool showsTooltip = false;
    bool isDown = false;
    bool released = false;    // the pressed object knows
};

struct State {
    Tracked mouse;
    std::vector<Tracked> fingers;
    Touch current;
    Ref<Object> selected, clicked;
    float clickedAt = -1;
    uint64_t panelChanges = 0;
};

State& state() {
    static State state;
    return state;
}

bool takes(const Object& object, std::initializer_list<Name> methods) {
    for (const Component* component : object.components()) {
        if (!component->isLive()) continue;
        // A row with a listener for clicks alone leaves drags and the wheel to its list.
        const auto* listener = dynamic_cast<const EventListener*>(component);
        if (listener && !listener->hearsMoves()) continue;
        for (Name method : methods) {
            if (component->type().method(method)) return true;
        }
    }
    return false;
}

Ref<Object> nearest(Ref<Object> object, std::initializer_list<Name> methods) {
    while (object && !takes(*object, methods)) object = object->parent();
    return object;
}

bool tell(const Tracked& touch, const Ref<Object>& object, Name method, const Value& value = {}) {
    if (!object) return false;
    state().current = touch;
    return object->send(method, value);
}

// The object that showed the tooltip may be gone.
void hideTooltip(Tracked& touch) {
    if (std::exchange(touch.showsTooltip, false) && !tell(touch, touch.over, onTooltip, false)) Tooltip::hide();
}

void tellHover(Tracked& touch) {
    if (touch.finger != Touch::mouse || touch.isDown || touch.over == touch.hovered) return;
    Ref<Object> before = std::exchange(touch.hovered, touch.over);
    tell(touch, before, onHover, false);
    tell(touch, touch.hovered, onHover, true);
}

void moveOver(Tracked& touch, Ref<Object> over) {
    if (over == touch.over && (over || !touch.showsTooltip)) return;
    hideTooltip(touch);
    Ref<Object> before = std::exchange(touch.over, over);
    touch.since = realTime();
    if (touch.isDragging) {
        tell(touch, before, onDragOut, touch.dragTarget);
        tell(touch, over, onDragOver, touch.dragTarget);
    }
    tellHover(touch);
}

void release(Tracked& touch) {
    if (!std::exchange(touch.released, true)) tell(touch, touch.pressed, onPress, false);
}

void press(Tracked& touch, Vector2 position) {
    touch.position = position;
    touch.dragTarget = touch.pressed = nullptr;
    touch.way = touch.motion = Vector2(0);
    touch.isDragging = touch.released = false;
    moveOver(touch, objectAt(position));
    hideTooltip(touch);
    touch.isDown = true;
    touch.since = realTime();
    touch.pressed = touch.over;
    select(touch.pressed);
    tell(touch, touch.pressed, onPress, true);
}

void move(Tracked& touch, Vector2 position) {
    touch.motion = position - touch.position;
    touch.position = position;
    if (touch.isDown) {
        touch.way += touch.motion;
        float threshold = (touch.finger == Touch::mouse ? mouseThreshold : fingerThreshold) * screenPixels().y;
        if (!touch.isDragging && glm::length(touch.way) > threshold) {
            hideTooltip(touch);
            touch.isDragging = true;
            touch.dragTarget = nearest(touch.pressed, {onDrag, onDragStart, onDragEnd});
            if (touch.dragTarget != touch.pressed && touch.dragTarget) release(touch);    // a list takes over from its row
            tell(touch, touch.dragTarget, onDragStart);
        }
        if (touch.isDragging && touch.motion != Vector2(0)) tell(touch, touch.dragTarget, onDrag, Vector3(touch.motion, 0));
    }
    moveOver(touch, objectAt(position));
}

void lift(Tracked& touch, Vector2 position) {
    if (!touch.isDown) return;
    if (position != touch.position) move(touch, position);
    const bool wasTooltip = touch.showsTooltip;
    hideTooltip(touch);
    touch.isDown = false;
    release(touch);
    if (touch.isDragging) {
        tell(touch, touch.dragTarget, onDragEnd);
    } else if (touch.pressed && touch.over == touch.pressed && !wasTooltip) {
        State& all = state();
        bool isSecond = all.clicked == touch.pressed && realTime() - all.clickedAt < doubleClickSeconds;
        all.clicked = isSecond ? nullptr : touch.pressed;
        all.clickedAt = realTime();
        tell(touch, touch.pressed, onClick);
        if (isSecond) tell(touch, touch.pressed, onDoubleClick);
    }
    touch.isDragging = false;
    touch.pressed = touch.dragTarget = nullptr;
    tellHover(touch);
}

Tracked* finger(int number) {
    for (Tracked& touch : state().fingers) {
        if (touch.finger == number) return &touch;
    }
    return nullptr;
}

bool isArrow(Key key) { return key == Key::Up || key == Key::Down || key == Key::Left || key == Key::Right; }

void take(const input::Event& event) {
    using Kind = input::Event::Kind;
    State& all = state();
    const bool mouseIsFree = !input::mouseCaptured();
    switch (event.kind) {
    case Kind::keyDown:
        if (event.key == Key::Mouse0 && mouseIsFree) press(all.mouse, event.position);
        if (event.key < Key::Mouse0 && !tell(all.mouse, all.selected, onKey, event.key) && mouseIsFree && isArrow(event.key))
            KeyNavigation::begin();
        break;
    case Kind::keyUp:
        if (event.key == Key::Mouse0) lift(all.mouse, event.position);
        break;
    case Kind::mouseMoved:
        if (mouseIsFree) move(all.mouse, event.position);
        break;
    case Kind::wheel:
        if (mouseIsFree) tell(all.mouse, nearest(objectAt(all.mouse.position), {onScroll}), onScroll, event.amount);
        break;
    case Kind::touchDown: {
        Tracked touch;
        touch.finger = event.finger;
        all.fingers.push_back(touch);
        press(all.fingers.back(), event.position);
        break;
    }
    case Kind::touchMoved:
        if (Tracked* touch = finger(event.finger)) move(*touch, event.position);
        break;
    case Kind::touchUp:
        if (Tracked* touch = finger(event.finger)) lift(*touch, event.position);
        std::erase_if(all.fingers, [&](const Tracked& touch) { return touch.finger == event.finger; });
        break;
    case Kind::text: tell(all.mouse, all.selected, onText, event.text); break;
    }
}

void showTooltip(Tracked& touch) {
    bool rests = touch.finger == Touch::mouse ? !touch.isDown : touch.isDown && !touch.isDragging;
    if (touch.showsTooltip || !rests || !touch.over || realTime() - touch.since < tooltipSeconds) return;
    touch.showsTooltip = tell(touch, touch.over, onTooltip, true);
    touch.since = std::numeric_limits<float>::infinity();    // once
}

}

void runEvents() {
    State& all = state();
    for (const input::Event& event : input::events()) take(event);
    if (input::mouseCaptured()) {
        moveOver(all.mouse, nullptr);    // first, so that the pressed object is not clicked
        lift(all.mouse, all.mouse.position);
    } else if (Panel::changesOfAll() != all.panelChanges && all.mouse.since > 0) {
        moveOver(all.mouse, objectAt(all.mouse.position));    // something else may be under it now
    }
    all.panelChanges = Panel::changesOfAll();
    if (all.selected && !all.selected->isActive()) select(nullptr);
    showTooltip(all.mouse);
    for (Tracked& touch : all.fingers) showTooltip(touch);
}

const Touch& currentTouch() { return state().current; }
Ref<Object> hovered() { return state().mouse.hovered; }
Ref<Object> selected() { return state().selected; }

void select(Ref<Object> object) {
    if (object == state().selected) return;
    Ref<Object> before = std::exchange(state().selected, object);
    tell(state().mouse, before, onSelect, false);
    if (state().selected == object) tell(state().mouse, object, onSelect, true);
}

bool isTyping() {
    Ref<TextInput> input = selected() ? selected()->get<TextInput>() : nullptr;
    return input && input->isLive();
}

Ref<Object> objectAt(Vector2 pixels) {
    if (gui::covers(pixels)) return {};
    Layout::settle();
    const auto& panels = Panel::fromBackToFront();
    for (UiCamera* camera : UiCamera::fromFrontToBack()) {
        Vector3 point = camera->toWorld(pixels);
        for (size_t i = panels.size(); i-- > 0;) {
            if (!camera->showsLayer(panels[i]->object().layer())) continue;
            if (Ref<Widget> widget = panels[i]->widgetAt(point)) return widget->owner();
        }
    }
    return {};
}

std::optional<Vector2> middleOf(const Widget& widget) {
    Ref<UiCamera> camera;    // rows of lists may be on another layer than their screen
    for (Object* above = &widget.object(); above && !camera; above = above->parent())
        camera = UiCamera::forLayer(above->layer());
    if (!camera) return {};
    const Rect rect = widget.rect();
    return Vector2(
        camera->toScreen(widget.transform().pointToWorld({rect.x + rect.width / 2, rect.y + rect.height / 2, 0})));
}

void resetEvents() { state() = {}; }

bool takesPointer(const Type& component) {
    static std::unordered_map<const Type*, bool> known;
    auto [found, isNew] = known.try_emplace(&component, false);
    if (isNew) {
        for (Name method : {onHover, onPress, onClick, onDoubleClick, onTooltip, onDragStart, onDrag, onDragEnd, onScroll})
            found->second |= component.method(method) != nullptr;
    }
    return found->second;
}

}
