#include "game/menus/VideoGoldDialog.h"

#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/AdvertService.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void VideoGoldDialog::describe(Describe<VideoGoldDialog>& dialog) { dialog.method("onBank", &VideoGoldDialog::onBank); }

void VideoGoldDialog::onBank() {
    constexpr float untilTheNext = 300;
    object().setActive(false);
    if (!AdvertService::isReady(AdvertService::rewarded)) return Tes2UI::MessageBox(Localize::ui_noAD);
    AdvertService::Show(AdvertService::rewarded, untilTheNext, [](AdvertResult result) {
        if (result == AdvertResult::finished) Tess::SS->giveGold(gold);
    });
}

}
