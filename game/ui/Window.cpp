#include "game/ui/Window.h"

#include "game/ui/ModalChild.h"

namespace tess {

void Window::describe(Describe<Window>& window) { window.field("wide", &Window::wide); }

void Window::created() { get<Widget>()->setWidth(wide ? wideWidth : width); }

void Window::lateUpdate() {
    const bool makesRoom = ModalPanel::currentDialog() != object().getInParents<ModalChild>();
    if (makesRoom || madeRoom_) object().getInParents<Panel>()->setAlpha(makesRoom ? 0 : 1);
    madeRoom_ = makesRoom;
}

}
