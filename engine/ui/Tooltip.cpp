#include "engine/ui/Tooltip.h"

#include "engine/ui/Label.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/events.h"

namespace tess {

Ref<Tooltip> Tooltip::shared_;

void Tooltip::describe(Describe<Tooltip>& tooltip) { tooltip.field("label", &Tooltip::label); }

void Tooltip::created() {
    shared_ = *this;
    object().setActive(false);
}

void Tooltip::destroyed() {
    if (shared_ == *this) shared_ = nullptr;
}

void Tooltip::show(const std::string& text) {
    if (!shared_) return;
    shared_->label->setText(text);
    shared_->object().setActive(!text.empty());
    if (!text.empty()) shared_->place();
}

// Above the pointer where there is room, and always within the screen.
void Tooltip::place() {
    Ref<UiCamera> camera = UiCamera::current();
    Ref<UiRoot> root = UiRoot::current();
    const Object* parent = object().parent();
    if (!camera || !root || !parent) return;
    const Vector2 pointer(parent->transform().pointToLocal(camera->toWorld(ui::currentTouch().position)));
    const Vector2 half = get<Widget>()->size() / 2.f, free = root->size() / 2.f - half - 6.f;
    float y = pointer.y + half.y + 14;
    if (y > free.y) y = pointer.y - half.y - 26;    // below the cursor
    transform().setLocalPosition({glm::clamp(Vector2(pointer.x, y), -free, free), 0});
}

void Hint::describe(Describe<Hint>& hint) { hint.field("text", &Hint::text).method("OnTooltip", &Hint::show); }

void Hint::show(bool on) { Tooltip::show(on ? text : ""); }

}
