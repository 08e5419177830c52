#include "engine/app/Page.h"

namespace tess {

namespace {

Page*& currentPage() {
    static Page none;
    static Page* current = &none;
    return current;
}

}

Page& Page::current() { return *currentPage(); }
void Page::setCurrent(Page& page) { currentPage() = &page; }

}
