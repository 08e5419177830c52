/*
 * Shows a level as text and badge. The badge needs loaded assets, so showBadge() runs again when
 * the object is enabled or assets arrive, using the level that show() kept.
 */
#include "game/ui/Rank.h"

#include "engine/base/format.h"
#include "engine/graphics/Material.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/ResourceManager.h"

namespace tess {

namespace {

size_t rankOf(int level) {
    // With 5 ranks, level 7 gives index 4, the last.
    const int ranks = static_cast<int>(Localize::RankName.size());
    return static_cast<size_t>(std::clamp(level, 0, std::max(ranks, 1) - 1));
}

}

void Rank::describe(Describe<Rank>& rank) {
    rank.field("label", &Rank::label).field("tx", &Rank::tx).method("onAssetsLoaded", &Rank::onAssetsLoaded);
}

void Rank::show(int level) {
    level_ = level;
    label->setText(formatText("{0} - {1}", level + 1, Localize::RankName[rankOf(level)]));
    showBadge();
}

void Rank::showBadge() {
    // A level of -1 means that show() has not been called yet.
    if (level_ >= 0 && Tess::ASS2) tx->setTexture(Tess::RM().ligaTexForRating(static_cast<int>(rankOf(level_))));
}

}
