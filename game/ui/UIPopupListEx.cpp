#include "game/ui/UIPopupListEx.h"

#include "engine/scene/World.h"
#include "engine/ui/EventListener.h"
#include "engine/ui/events.h"

namespace tess {

void UIPopupListEx::describe(Describe<UIPopupListEx>& choice) {
    choice.field("label", &UIPopupListEx::label)
        .field("list", &UIPopupListEx::list)
        .field("row", &UIPopupListEx::row)
        .field("onChange", &UIPopupListEx::onChange)
        .method("Open", &UIPopupListEx::Open);
}

void UIPopupListEx::created() { list->object().setActive(false); }

void UIPopupListEx::setItems(const List<std::string>& items) {
    items_ = items.empty() ? List<std::string>{""} : items;
    for (const Ref<Object>& old : list->items()) destroy(old);
    for (size_t i = 0; i < items_.size(); ++i) {
        Object& line = copy(row, list->object());
        line.getBelow<Label>(true)->setText(items_[i]);
        EventListener::of(line).onClick = [this, i] { choose(i); };
    }
    choose(0);
}

void UIPopupListEx::choose(size_t item) {
    chosen_ = item;
    label->setText(value());
    list->object().setActive(false);
    onChange.run(*this);
}

void UIPopupListEx::Open() { list->object().setActive(!list->object().isSwitchedOn()); }

void UIPopupListEx::update() {
    if (!list->object().isSwitchedOn()) return;
    Ref<Object> selected = ui::selected();
    if (!selected || !selected->isBelow(object())) list->object().setActive(false);
}

}
