#include "game/ui/UIRotator.h"

#include "engine/base/Clock.h"

namespace tess {

void UIRotator::describe(Describe<UIRotator>& rotator) {
    rotator.field("page", &UIRotator::page)
        .field("delay", &UIRotator::delay)
        .field("dots", &UIRotator::dots)
        .field("sdots", &UIRotator::_sdots);
}

void UIRotator::enabled() { _nextDrag = gameTime() + delay; }

void UIRotator::update() {
    if (delay <= 0 || gameTime() <= _nextDrag) return;
    _nextDrag = gameTime() + delay;
    rotate();
}

void UIRotator::rotate() {
    if (!page || page->numPages() < 2) return;
    if (page->page < page->numPages() - 1)
        page->onRight();
    else
        page->Rewind();
}

void UIRotator::Stop() {
    _nextDrag = gameTime() + 2 * delay;
    if (page) page->Focus();
}

void UIRotator::UpdateButtons() {
    if (!page) return;
    const Color current(0.8f, 0.8f, 0.2f, 1), other(0.1f, 0.1f, 0.1f, 1);
    for (int i = 0; i < std::ssize(_sdots); ++i) {
        _sdots[i]->setColor(i == page->page ? current : other);
        _sdots[i]->object().setActive(i < page->numPages() && page->numPages() > 1);
    }
    dots->layoutNow();
}

}
