#include "game/ui/UIPopupListEx.h"

#include "engine/scene/World.h"
#include "engine/ui/EventListener.h"
#include "engine/ui/KeyNavigation.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/events.h"

#include <algorithm>

namespace tess {

void UIPopupListEx::describe(Describe<UIPopupListEx>& choice) {
    choice.field("label", &UIPopupListEx::label)
        .field("popupTemplate", &UIPopupListEx::popupTemplate)
        .field("row", &UIPopupListEx::row)
        .field("position", &UIPopupListEx::position)
        .field("onChange", &UIPopupListEx::onChange)
        .property("items", &UIPopupListEx::items, &UIPopupListEx::setItems)
        .method("Open", &UIPopupListEx::Open)
        .method("OnKey", &UIPopupListEx::takeKey);
}

void UIPopupListEx::setItems(const List<std::string>& items) {
    Close();
    items_ = items;
    choose(0);
}

void UIPopupListEx::choose(size_t item) {
    chosen_ = item;
    if (item < rows_.size() && rows_[item]) rows_[item]->setValue(true);
    if (label) label->setText(value());
    onChange.run(*this);
}

void UIPopupListEx::Open() {
    if (isOpen()) return Close();
    Ref<Panel> around = get<Widget>()->panel();
    if (items_.empty() || !around) return;
    CloseOpen();
    open_ = *this;
    if (Ref<KeyNavigation> keys = get<KeyNavigation>()) keys->setEnabled(false);
    popup = copy(popupTemplate, around->object());
    popup->get<Panel>()->setDepth(around->depth() + 1);
    fill(*popup->getBelow<ScrollView>(true));
    place();
}

void UIPopupListEx::fill(ScrollView& view) {
    rows_.clear();
    for (size_t i = 0; i < items_.size(); ++i) {
        Object& line = copy(row, view.object());
        line.getBelow<Label>(true)->setText(items_[i]);
        rows_.push_back(line.get<Toggle>());
        rows_.back()->setValue(i == chosen_);
        auto& listener = EventListener::of(line);
        listener.onPress = [self = Ref(*this), i](bool down) {
            if (down) self->choose(i);
        };
        listener.onClick = [self = Ref(*this)] { self->Close(); };
    }
}

// Makes the list as wide as the clicked widget, and no higher than its rows.
void UIPopupListEx::place() {
    const Rect own = get<Widget>()->rect();
    const Ref<ScrollView> view = popup->getBelow<ScrollView>(true);
    const Ref<Widget> frame = popup->get<Widget>();
    frame->setWidth(own.width);
    const float free = frame->height() - view->panel()->finalRegion().height;
    frame->setHeight(std::min(frame->height(), view->contents().height + free));

    const bool isLow = UiRoot::current()->transform().pointToLocal(transform().position()).y < 0;
    const bool above = position == PopupPosition::Above || (position == PopupPosition::Auto && isLow);
    constexpr float gap = 2;
    frame->setPivot({0, above ? 0 : 1});
    const float side = above ? own.y + own.height + gap : own.y - gap;
    popup->transform().setPosition(transform().pointToWorld({own.x, side, 0}));
    view->reset();
}

void UIPopupListEx::Close() {
    if (!isOpen()) return;
    if (Ref<KeyNavigation> keys = get<KeyNavigation>()) keys->setEnabled(true);
    rows_.clear();
    destroy(popup);
    popup = {};
}

bool UIPopupListEx::CloseOpen() {
    if (!open_ || !open_->isOpen()) return false;
    open_->Close();
    return true;
}

void UIPopupListEx::takeKey(Key key) {
    if (!isOpen()) return;
    if (key == Key::Up && chosen_ > 0) choose(chosen_ - 1);
    if (key == Key::Down && chosen_ + 1 < items_.size()) choose(chosen_ + 1);
    if (key == Key::Return) Close();
}

void UIPopupListEx::update() {
    if (!isOpen()) return;
    const Ref<Object> selected = ui::selected();
    if (selected && !selected->isBelow(object()) && !selected->isBelow(*popup)) Close();
}

}
