#include "game/platform/AdvertService.h"

#include "engine/base/Clock.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void AdvertService::PlaySkip(float interval) {
    constexpr const char* skippable = "video";
    if (gameTime() < nextTime_ || Tess::GPS->playerVoices > 0 || !network || !network->isReady(skippable)) return;
    network->show(skippable);
    nextTime_ = gameTime() + interval;
}

}
