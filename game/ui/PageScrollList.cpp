/*
 * Moves a scrolling list by whole pages, on arrow clicks and after drags. The position of the
 * panel tells which page is shown; `page` holds the one the list is heading for. Both ways of
 * turning first read the position, then set `page`, then let Shift() start a spring towards it.
 * Init() must come before all of this, since it finds the view and connects the handlers.
 */
#include "game/ui/PageScrollList.h"

#include "engine/base/Log.h"
#include "engine/ui/Panel.h"
#include "engine/ui/SpringPanel.h"
#include "game/ui/UIRotator.h"

namespace tess {

void PageScrollList::describe(Describe<PageScrollList>& list) {
    list.field("view", &PageScrollList::_view)
        .field("left", &PageScrollList::left)
        .field("right", &PageScrollList::right)
        .field("onPage", &PageScrollList::onPage)
        .field("rotator", &PageScrollList::rotator)
        .field("page", &PageScrollList::page)
        .method("onLeft", &PageScrollList::onLeft)
        .method("onRight", &PageScrollList::onRight)
        .method("onDragFinished", &PageScrollList::onDragFinished);
}

void PageScrollList::Init() {
    // Subclasses may call Init() before start() does, so a second call must change nothing.
    if (mInitDone) return;
    mInitDone = true;
    if (!_view) _view = get<ScrollView>();
    if (!_view) {
        logError("a paged list had no scroll view: " + object().path());
        _view = object().add<ScrollView>();
        _view->movesX = true;
        _view->movesY = false;
    }
    _view->onDragFinished.addOnce({*this, "onDragFinished"});
    left->onClick.addOnce({*this, "onLeft"});
    right->onClick.addOnce({*this, "onRight"});
    const float width = _view->panel()->baseRegion().width;
    mpages = width > 0 ? roundedToInt(_view->contents().width / width) : 0;
    UpdateButtons();
}

void PageScrollList::UpdateButtons() {
    left->setEnabled(page > 0);
    right->setEnabled(page < mpages - 1);
    if (rotator) rotator->UpdateButtons();
}

void PageScrollList::Shift(float page) {
    const Panel& panel = *_view->panel();
    const Rect region = panel.baseRegion();
    // The distance from the wanted page to the shown position. With pages 600 wide, a list at 600
    // that goes to page 2 moves by 600 - 1200 = -600, to the left.
    const float way = region.x + panel.clipOffset().x - region.width * page;
    SpringPanel::begin(_view->object(), _view->transform().localPosition() + Vector3(way, 0, 0));
    // Reads the member `page`, not the argument, so callers set the member first.
    UpdateButtons();
}

int PageScrollList::shownPage() const {
    const Panel& panel = *_view->panel();
    const Rect region = panel.baseRegion();
    return region.width > 0 ? roundedToInt((region.x + panel.clipOffset().x) / region.width) : 0;
}

void PageScrollList::turn(int by) {
    // A drag or an unfinished spring may have left the list elsewhere, so the arrows count from
    // what is seen.
    page = shownPage();
    if (page + by < 0 || page + by >= mpages) return;
    page += by;
    onPage.run(*this);
    Shift(static_cast<float>(page));
}

void PageScrollList::Rewind() {
    page = 0;
    Shift(0);
}

void PageScrollList::onDragFinished() {
    // The inner max keeps the upper limit at 0 when there are no pages, as std::clamp needs
    // ordered limits.
    page = std::clamp(shownPage(), 0, std::max(mpages - 1, 0));
    Shift(static_cast<float>(page));    // stops the list, since the arrows count from this page
    if (rotator) rotator->Stop();
}

}
