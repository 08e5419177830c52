#include "game/hud/TeamShortList.h"

namespace tess {

void TeamShortList::describe(Describe<TeamShortList>& list) {
    list.field("bg", &TeamShortList::bg)
        .field("title", &TeamShortList::title)
        .field("join", &TeamShortList::join)
        .field("container", &TeamShortList::container);
}

}
