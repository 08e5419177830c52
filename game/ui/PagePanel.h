#pragma once

#include "game/ui/PageScrollList.h"

namespace tess {

// Arranges the tiles below its object in pages of `cols` by `rows`. Code that adds tiles calls Reposition(). The visible
// part of the list should be as wide as one page.
class PagePanel : public PageScrollList {
    COMPONENT(PagePanel, PageScrollList)

public:
    bool sorting = false;    // sorts the tiles by name
    Vector2 padding{0};      // on both sides of each tile
    float w = 200, h = 220;
    int cols = 3, rows = 2;    // 0: as many as fit; then columns are filled first

    virtual void Reposition();
    void Focus() { Shift(static_cast<float>(page)); }
};

}
