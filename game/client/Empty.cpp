/*
 * Shows the closing text and, on request, a button that leads to the store page.
 */
#include "game/client/Empty.h"

#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"

namespace tess {

void Empty::describe(Describe<Empty>& empty) {
    empty.field("infoLabel", &Empty::infoLabel)
        .field("updateButton", &Empty::updateButton)
        .method("onUpdateClick", &Empty::onUpdateClick);
}

void Empty::created() {
    // A label that is already set is kept; the search is only a fallback.
    if (!infoLabel) infoLabel = object().getBelow<Label>();
}

void Empty::show(const std::string& text, bool needsUpdate) {
    infoLabel->setText(text);
    // The button is optional, but show needs the label.
    if (updateButton) updateButton->setActive(needsUpdate);
}

void Empty::onUpdateClick() {
    if (Tess::SN) Tess::SN->ShowAppHomepage();
}

}
