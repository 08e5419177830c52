#include "game/ui/ModalChild.h"

#include "engine/ui/Panel.h"

namespace tess {

namespace {

constexpr int firstDepth = 1000, depthsOfOne = 10;

}

void ModalChild::describe(Describe<ModalChild>& dialog) {
    dialog.field("black", &ModalChild::black)
        .field("onClose", &ModalChild::onClose)
        .field("closeOnEsc", &ModalChild::closeOnEsc)
        .field("modalResult", &ModalChild::modalResult)
        .method("Close", &ModalChild::Close)
        .method("CloseOk", &ModalChild::CloseOk)
        .method("CloseCancel", &ModalChild::CloseCancel);
}

void ModalChild::start() { ModalPanel::open(*this); }
void ModalChild::enabled() { ModalPanel::open(*this); }
void ModalChild::disabled() { ModalPanel::close(*this); }

void ModalChild::open() {
    wasOpened_ = true;
    object().setActive(true);
}

void ModalChild::Close(int result) {
    current = *this;
    modalResult = result;
    closeAfter([this] { onClose.run(*this); });
}

void ModalChild::closeAfter(const std::function<void()>& answer) {
    wasOpened_ = false;
    answer();
    if (!wasOpened_) object().setActive(false);
}

void ModalChild::OnEscape() {
    if (closeOnEsc) Close(0);
}

void ModalChild::getBlack(bool show) {
    if (!black) black = object().find("black");
    if (black) black->setActive(show);
}

void ModalPanel::open(ModalChild& dialog) {
    if (std::find(childs_.begin(), childs_.end(), Ref<ModalChild>(dialog)) != childs_.end()) return;
    childs_.push_back(dialog);
    order();
}

void ModalPanel::close(ModalChild& dialog) {
    std::erase(childs_, Ref<ModalChild>(dialog));
    order();
}

void ModalPanel::close() {
    while (Ref<ModalChild> newest = currentDialog()) newest->object().setActive(false);
}

Ref<ModalChild> ModalPanel::currentDialog() { return childs_.empty() ? nullptr : childs_.back(); }

// Each dialog has ten depths for its panels. Only the newest one darkens the screen.
void ModalPanel::order() {
    std::erase_if(childs_, [](const Ref<ModalChild>& dialog) { return !dialog; });
    for (size_t i = 0; i < childs_.size(); ++i) {
        childs_[i]->getBlack(i + 1 == childs_.size());
        int depth = firstDepth + depthsOfOne * static_cast<int>(i);
        for (const Ref<Panel>& panel : Panel::below(childs_[i]->object())) panel->setDepth(depth++);
    }
}

}
