#include "engine/app/Driver.h"
#include "engine/app/FieldPath.h"
#include "engine/input/feed.h"
#include "engine/scene/World.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/events.h"
#include "engine/ui/faults.h"

#include <cstdio>

// The driver's commands that find widgets by path. They move the pointer to the widget as a player does.
namespace tess {

namespace {

bool isReached(const Object& object, const Widget& widget) {
    const std::optional<Vector2> middle = ui::middleOf(widget);
    Ref<Object> found = middle ? ui::objectAt(*middle) : nullptr;
    return found && (found->isBelow(object) || object.isBelow(*found));
}

// Finds a widget by its path or by the text it shows, in quotes: click "PLAY".
Object& shown(const std::string& path) {
    if (!path.starts_with('"') || !path.ends_with('"') || path.size() < 3) return objectAt(path);
    Ref<Label> found;
    for (const Ref<Label>& label : world().all<Label>()) {
        if (!label->isLive() || strip(label->text()) != path.substr(1, path.size() - 2)) continue;
        if (isReached(label->object(), *label)) return label->object();
        if (!found) found = label;    // a label that a dialog covers, for instance
    }
    if (!found) throw std::invalid_argument("no label shows " + path);
    return found->object();
}

// The middle of a widget in pixels. Throws when another widget covers that point.
Vector2 placeOf(const std::string& path) {
    Object& object = shown(path);
    Ref<Widget> widget = object.getBelow<Widget>();
    if (!widget) throw std::invalid_argument(path + " shows no widget");
    const std::optional<Vector2> middle = ui::middleOf(*widget);
    if (!middle) throw std::invalid_argument("no camera shows " + path);
    if (isReached(object, *widget)) return *middle;
    Ref<Object> found = ui::objectAt(*middle);
    throw std::runtime_error(path + (found ? " is covered by " + shortestPath(*found) : " can't be reached by the pointer"));
}

Routine hover(std::string path, std::string&) {
    input::feed::mouseMoved(placeOf(path), Vector2(0));
    co_await nextFrame();
}

Routine click(std::string path, std::string&) {
    input::feed::mouseMoved(placeOf(path), Vector2(0));
    input::feed::key(Key::Mouse0, true);
    co_await nextFrame();
    input::feed::key(Key::Mouse0, false);
    co_await nextFrame();
}

// Taps a widget with a finger.
Routine tap(std::string path, std::string&) {
    constexpr int64_t finger = 99;    // a number that "touch" never uses
    input::feed::touchDown(finger, placeOf(path));
    co_await nextFrame();
    input::feed::touchUp(finger);
    co_await nextFrame();
}

// "drag PATH DX DY" moves a widget by pixels; up is positive.
Routine drag(std::string text, std::string&) {
    Vector2 way;
    size_t y = text.rfind(' '), x = y == std::string::npos || y == 0 ? std::string::npos : text.rfind(' ', y - 1);
    if (x == std::string::npos || std::sscanf(text.c_str() + x, "%f %f", &way.x, &way.y) != 2)
        throw std::invalid_argument("write drag PATH DX DY");
    const std::string path = text.substr(0, x);
    constexpr int steps = 8;
    Vector2 place = placeOf(path);
    input::feed::mouseMoved(place, Vector2(0));
    input::feed::key(Key::Mouse0, true);
    for (int step = 0; step < steps; ++step) {
        co_await nextFrame();
        place += way / static_cast<float>(steps);
        input::feed::mouseMoved(place, way / static_cast<float>(steps));
    }
    co_await nextFrame();
    input::feed::key(Key::Mouse0, false);
    co_await nextFrame();
}

// Names the faults of the layout below an object, or of all that is on the screen.
Routine faults(std::string path, std::string& answer) {
    for (const std::string& fault : layoutFaults(path.empty() ? UiRoot::current()->object() : objectAt(path)))
        answer += (answer.empty() ? "" : " | ") + fault;
    co_return;
}

}

void addWidgetCommands() {
    Driver::add("hover", hover);
    Driver::add("click", click);
    Driver::add("tap", tap);
    Driver::add("drag", drag);
    Driver::add("faults", faults);
}

}
