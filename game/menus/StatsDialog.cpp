#include "game/menus/StatsDialog.h"

#include "engine/base/format.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void StatsDialog::describe(Describe<StatsDialog>& dialog) {
    dialog.field("name", &StatsDialog::name)
        .field("lvl", &StatsDialog::lvl)
        .field("kills", &StatsDialog::kills)
        .field("dead", &StatsDialog::dead)
        .field("prc", &StatsDialog::prc)
        .field("rank", &StatsDialog::rank)
        .method("OnShow", &StatsDialog::OnShow);
}

void StatsDialog::OnShow() {
    if (!Tess::GPS) return;
    const GameParamsScript& profile = *Tess::GPS;
    name->setText(profile.playerName);
    lvl->setText(std::to_string(profile.playerLevel + 1));    // players count levels from 1
    if (rank) rank->show(profile.playerLevel);
    kills->setText(inThousands(profile.playerFrags));
    dead->setText(inThousands(profile.playerDead));
    const float ratio =
        profile.playerDead > 0 ? static_cast<float>(profile.playerFrags) / static_cast<float>(profile.playerDead) : 0;
    prc->setText(formatNumber(ratio, "0.00"));
}

}
