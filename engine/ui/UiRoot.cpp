#include "engine/ui/UiRoot.h"

#include "engine/ui/Panel.h"

namespace tess {

namespace {

std::vector<UiRoot*> live;

}

void UiRoot::describe(Describe<UiRoot>& root) { root.field("manualSize", &UiRoot::manualSize); }

Ref<UiRoot> UiRoot::current() { return live.empty() ? Ref<UiRoot>() : Ref<UiRoot>(live.back()); }

Delegates& UiRoot::resized() {
    static Delegates resized;
    return resized;
}

void UiRoot::created() {
    if (!get<Widget>()) object().add<Widget>();
    if (!get<Panel>()) object().add<Panel>();
    fit(screenPixels());
}

void UiRoot::enabled() {
    live.push_back(this);
    fit(screenPixels());
}

void UiRoot::disabled() { std::erase(live, this); }

void UiRoot::fit(Vector2 pixels) {
    if (pixels == pixels_) return;
    pixels_ = pixels;
    get<Widget>()->setSize(size());
    transform().setLocalScale(Vector3(2 / size().y));
}

void UiRoot::followScreen() {
    static Vector2 before = screenPixels();
    Vector2 pixels = screenPixels();
    for (size_t i = 0; i < live.size(); ++i) live[i]->fit(pixels);
    if (std::exchange(before, pixels) == pixels || live.empty()) return;
    resized().run(*live.back());
}

}
