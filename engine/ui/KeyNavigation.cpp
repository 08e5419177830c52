#include "engine/ui/KeyNavigation.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/events.h"

namespace tess {

void KeyNavigation::describe(Describe<KeyNavigation>& navigation) {
    navigation.field("up", &KeyNavigation::up)
        .field("down", &KeyNavigation::down)
        .field("left", &KeyNavigation::left)
        .field("right", &KeyNavigation::right)
        .method("OnKey", &KeyNavigation::takeKey)
        .method("OnSelect", &KeyNavigation::selected);
}

void KeyNavigation::begin() {
    Ref<KeyNavigation> first;
    auto fromCorner = [](const KeyNavigation& one) {
        constexpr float beyondScreens = 1e6f;
        const Vector3 place = one.transform().position();
        // A text field keeps the arrow keys for its own text, so the keys begin at another control if there is one.
        return place.x - place.y + (one.get<TextInput>() ? beyondScreens : 0);
    };
    for (const Ref<KeyNavigation>& one : world().all<KeyNavigation>()) {
        if (one->canBeReached() && (!first || fromCorner(*one) < fromCorner(*first))) first = one;
    }
    if (first) first->mark();
}

void KeyNavigation::mark() {
    ui::select(owner());
    if (Ref<Control> control = get<Control>()) control->outline(true);
}

void KeyNavigation::selected(bool on) {
    Ref<Control> control = get<Control>();
    if (!on && control) control->outline(false);
}

void KeyNavigation::takeKey(Key key) {
    if (!isEnabled() || input::mouseCaptured()) return;
    auto go = [&](const Ref<Object>& given, Vector2 direction) {
        Ref<KeyNavigation> next = given ? given->get<KeyNavigation>() : neighbour(direction);
        if (next) next->mark();
    };
    const bool isText = bool(get<TextInput>());    // has its own use for most keys
    Ref<Slider> slider = get<Slider>();
    const int side = key == Key::Left ? -1 : key == Key::Right ? 1 : 0;
    if (key == Key::Up)
        go(up, {0, 1});
    else if (key == Key::Down)
        go(down, {0, -1});
    else if (side != 0 && slider)
        slider->move(side);
    else if (side != 0 && !isText)
        go(side < 0 ? left : right, {side, 0});
    else if ((key == Key::Return || key == Key::Space) && !isText)
        send("OnClick");
}

// By the pointer, so that nothing behind a dialog is selected.
bool KeyNavigation::canBeReached() const {
    Ref<Control> control = get<Control>();
    Ref<Widget> widget = get<Widget>();
    if (!isLive() || !widget || (control && !control->isEnabled())) return false;
    std::optional<Vector2> middle = ui::middleOf(*widget);
    Ref<Object> there = middle ? ui::objectAt(*middle) : nullptr;
    return there && there->isBelow(object());
}

// Near, and rather straight ahead than to the side.
Ref<KeyNavigation> KeyNavigation::neighbour(Vector2 direction) const {
    Ref<KeyNavigation> best;
    float least = std::numeric_limits<float>::max();
    for (const Ref<KeyNavigation>& other : world().all<KeyNavigation>()) {
        if (other == *this) continue;
        const Vector2 way(other->transform().position() - transform().position());
        const float ahead = glm::dot(way, direction), aside = std::abs(way.x * direction.y - way.y * direction.x);
        const float cost = ahead + 2 * aside;
        if (ahead <= aside * 0.5f || cost >= least || !other->canBeReached()) continue;
        least = cost;
        best = other;
    }
    return best;
}

}
