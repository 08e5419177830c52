/*
 * Shows adverts that the network has ready, and keeps one shared time that holds Play back: an
 * advert shown at 100 with interval 60 blocks it until 160.
 */
#include "game/platform/AdvertService.h"

#include "engine/base/Clock.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

namespace tess {

bool AdvertService::IsTime() { return gameTime() > nextTime_; }

void AdvertService::Play(const std::string& advert, float interval) {
    if (gameTime() >= nextTime_ && Tess::GPS->playerVoices == 0) Show(advert, interval, {});
}

void AdvertService::Show(const std::string& advert, float interval, AdvertCallback done) {
    if (!isReady(advert)) return;
    network->show(advert, std::move(done));
    nextTime_ = gameTime() + interval;
}

}
