#include "engine/ui/OnPhones.h"

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Zoom.h"

namespace tess {

void OnPhones::describe(Describe<OnPhones>& phones) {
    phones.field("away", &OnPhones::away)
        .field("only", &OnPhones::only)
        .field("width", &OnPhones::width)
        .field("height", &OnPhones::height)
        .field("left", &OnPhones::left)
        .field("right", &OnPhones::right)
        .field("top", &OnPhones::top)
        .field("bottom", &OnPhones::bottom)
        .field("columns", &OnPhones::columns)
        .field("textSize", &OnPhones::textSize);
}

void OnPhones::created() {
    if (Zoom::forFingers ? away : only) object().setActive(false);
    if (!Zoom::forFingers) return;
    if (width.given) get<Widget>()->setWidth(width);
    if (height.given) get<Widget>()->setHeight(height);
    if (left.given || right.given || top.given || bottom.given) get<Widget>()->changeMargins(left, right, top, bottom);
    if (columns >= 0) get<Grid>()->setColumns(columns);
    if (textSize > 0) get<Label>()->setFontSize(textSize);
}

}
