#pragma once

#include "game/ui/PageScrollList.h"

namespace tess {

// Lays the tiles below its object out in pages of `cols` by `rows`. Whoever fills it calls Reposition() afterwards. What is
// seen of the list should be as wide as one page.
class PagePanel : public PageScrollList {
    COMPONENT(PagePanel, PageScrollList)

public:
    bool sorting = false;    // by name
    Vector2 padding{0};      // on each side of a cell
    float w = 200, h = 220;
    int cols = 3, rows = 2;    // 0: as many as there is room for; columns are filled then

    virtual void Reposition();
    void Focus() { Shift(static_cast<float>(page)); }
};

}
