/*
 * Lays out the active tiles below its object as a row of pages, then gives the scroll view the
 * matching contents and the base class the number of pages. Reposition() does this in one pass and
 * returns to the first page, so the arrows and drags of PageScrollList work on the new layout.
 */
#include "game/ui/PagePanel.h"

#include "engine/ui/Panel.h"
#include "engine/ui/bounds.h"

namespace tess {

void PagePanel::describe(Describe<PagePanel>& panel) {
    panel.field("sorting", &PagePanel::sorting)
        .field("padding", &PagePanel::padding)
        .field("w", &PagePanel::w)
        .field("h", &PagePanel::h)
        .field("cols", &PagePanel::cols)
        .field("rows", &PagePanel::rows)
        .method("Reposition", &PagePanel::Reposition);
}

void PagePanel::Reposition() {
    // Sets up the scroll view if start() has not run yet. The page count from there is replaced
    // below.
    Init();
    page = 0;
    std::vector<Object*> tiles;
    for (Object* child : object().children()) {
        if (child->isActive() && !child->markedForRemoval()) tiles.push_back(child);
    }
    // The sibling index keeps tiles with equal names in a fixed order.
    auto key = [](const Object* tile) { return std::pair(tile->name(), tile->siblingIndex()); };
    if (sorting) std::sort(tiles.begin(), tiles.end(), [&](Object* a, Object* b) { return key(a) < key(b); });

    Vector2 cell = Vector2(w, h) + 2.f * padding;
    const Rect seen = _view->panel()->baseRegion();
    auto fitting = [](int wanted, float room, float size) {
        return std::max(wanted > 0 ? wanted : static_cast<int>(room / size), 1);
    };
    const int columns = fitting(cols, seen.width, cell.x), lines = fitting(rows, seen.height, cell.y),
              onPage = columns * lines;
    if (cols == 0) {
        // The columns share the whole width. This comes before the tiles are placed, because their
        // bounds are measured there.
        cell.x = seen.width / static_cast<float>(columns);
        for (Object* tile : tiles) {
            if (Ref<Widget> widget = tile->get<Widget>()) widget->setWidth(cell.x - 2 * padding.x);
        }
    }
    for (int i = 0; i < std::ssize(tiles); ++i) {
        // With 3 columns and 2 rows, tile 7 gets column 7 / 6 * 3 + 7 % 3 = 4 and row 7 % 6 / 3 =
        // 0: the second page, top middle.
        const int column = i / onPage * columns + i % columns, row = i % onPage / columns;
        const Bounds shown = bounds(*tiles[i]);
        Transform& pose = tiles[i]->transform();
        pose.setLocalPosition({static_cast<float>(column) * cell.x + padding.x - shown.min().x,
                               -static_cast<float>(row) * cell.y - padding.y - shown.max().y, pose.localPosition().z});
    }
    // Rounds up: 13 tiles at 6 to a page make 18 / 6 = 3 pages, and no tiles make 0.
    mpages = (static_cast<int>(tiles.size()) + onPage - 1) / onPage;
    const Vector2 all = cell * Vector2(mpages * columns, lines);    // the last page may be incomplete
    _view->setContents({0, -all.y, all.x, all.y});
    _view->reset();
    UpdateButtons();
}

}
