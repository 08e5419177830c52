/*
 * Handles a player's row: it marks the row as current, opens the player's page on a click and
 * picks the badge for a level.
 */
#include "game/ui/TabRow.h"

#include "engine/graphics/Material.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/server/ResourceManager.h"

namespace tess {

void TabRow::describe(Describe<TabRow>& row) {
    row.field("rank", &TabRow::rank)
        .field("name", &TabRow::name)
        .field("cols", &TabRow::cols)
        .field("current", &TabRow::current)
        .property("isCurrent", &TabRow::isCurrent, &TabRow::setIsCurrent)
        .method("OnClick", &TabRow::OnClick);
}

void TabRow::setIsCurrent(bool is) {
    _isCurrent = is;
    if (current) current->setActive(is);
}

void TabRow::OnClick() {
    // Without a platform object a click does nothing.
    if (Tess::SN) Tess::SN->gotoUserByUID(UID);
}

void TabRow::showRank(int level) {
    const int badges = static_cast<int>(Tess::RM().RankTex.size());
    // With 10 badges, level 14 shows badge 9. With none the limits would be 0 and -1, so the
    // picture is left alone.
    if (badges > 0) rank->setTexture(Tess::RM().ligaTexForRating(std::clamp(level, 0, badges - 1)));
}

}
