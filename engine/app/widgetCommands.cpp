#include "engine/app/Driver.h"
#include "engine/app/FieldPath.h"
#include "engine/input/feed.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/events.h"

#include <sstream>

// The driver's commands that find widgets by their path. The pointer goes where a player would put it.
namespace tess {

namespace {

// The middle of a widget in pixels; throws when the pointer would meet something else there.
Vector2 placeOf(const std::string& path) {
    Object& object = objectAt(path);
    Ref<Widget> widget = object.getBelow<Widget>();
    if (!widget) throw std::invalid_argument(path + " shows no widget");
    Ref<UiCamera> camera = UiCamera::forLayer(widget->object().layer());
    if (!camera) throw std::invalid_argument("no camera shows " + path);
    const Rect rect = widget->rect();
    const Vector3 middle = widget->transform().pointToWorld({rect.x + rect.width / 2, rect.y + rect.height / 2, 0});
    const Vector2 place(camera->camera()->toScreen(middle));
    Ref<Object> found = ui::objectAt(place);
    if (!found) throw std::runtime_error(path + " can't be reached by the pointer");
    if (!found->isBelow(object) && !object.isBelow(*found)) throw std::runtime_error(path + " is covered by " + shortestPath(*found));
    return place;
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

// "drag PATH DX DY": by pixels, up is positive.
Routine drag(std::string text, std::string&) {
    std::istringstream words(text);
    std::string path;
    Vector2 way;
    if (!(words >> path >> way.x >> way.y)) throw std::invalid_argument("write drag PATH DX DY");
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

}

void addWidgetCommands() {
    Driver::add("hover", hover);
    Driver::add("click", click);
    Driver::add("drag", drag);
}

}
