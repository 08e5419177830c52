#include "game/hud/TeamShortList.h"

namespace tess {

void TeamShortList::describe(Describe<TeamShortList>& list) {
    list.field("bg", &TeamShortList::bg)
        .field("title", &TeamShortList::title)
        .field("count", &TeamShortList::count)
        .field("join", &TeamShortList::join)
        .field("container", &TeamShortList::container)
        .field("places", &TeamShortList::places)
        .field("placeTemplate", &TeamShortList::placeTemplate);
}

void TeamShortList::showPlaces(int taken, int all) {
    count->setText(std::to_string(taken) + " / " + std::to_string(all));
    if (!places) return;
    while (std::ssize(places->children()) < all) copy(placeTemplate, *places);
    for (int i = 0; i < std::ssize(places->children()); ++i) places->child(i).setActive(i < all);
}

}
