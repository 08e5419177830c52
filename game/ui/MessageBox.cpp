#include "game/ui/MessageBox.h"

#include "game/ui/ModalChild.h"

namespace tess {

void MessageBox::describe(Describe<MessageBox>& box) {
    box.field("buttons", &MessageBox::buttons)
        .field("label", &MessageBox::label)
        .field("title", &MessageBox::title)
        .field("cancel", &MessageBox::cancel)
        .field("modalResult", &MessageBox::modalResult)
        .method("onClick", &MessageBox::onClick);
}

void MessageBox::ask(const std::string& text, std::function<void()> answered) {
    handler_ = std::move(answered);
    label->setText(text);
    if (cancel) cancel->setActive(static_cast<bool>(handler_));
}

void MessageBox::onClick() {
    current = *this;
    auto clicked = std::find(buttons.begin(), buttons.end(), Button::current);
    modalResult = clicked == buttons.end() ? -1 : static_cast<int>(clicked - buttons.begin());
    get<ModalChild>()->closeAfter([handler = handler_] {
        if (handler) handler();
    });
}

}
