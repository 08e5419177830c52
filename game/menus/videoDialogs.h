#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/catalogue/FastInventar.h"
#include "game/platform/AdvertService.h"
#include "game/rules/BattleListener.h"
#include "game/ui/toggles.h"

#include <functional>

// Dialogs that reward the player for watching an advert.
namespace tess {

// `pay` runs when the player has watched the advert to its end, otherwise `otherwise`. Without an advert he gets a message.
void watch(std::function<void()> pay, std::function<void(AdvertResult)> otherwise = [](AdvertResult) {});

// Gives a few coins for a video.
class VideoGoldDialog : public Component {
    COMPONENT(VideoGoldDialog, Component)

public:
    static constexpr int gold = 5;
    void onBank();
};

// Gives a reward for each of five videos a day, a larger one each time. This device counts the videos.
class RevarderVideoDialog : public Component {
    COMPONENT(RevarderVideoDialog, Component)

public:
    Ref<Button> take;
    Ref<ProgressBar> progress;
    List<Ref<UICheckItem>> turns;
    List<Ref<Label>> labelDay;

    static int stepsToday();
    void onVideoClick();

protected:
    void enabled() override { Show(); }

private:
    void Show();
    void watched(int step);
};

// Gives a thing for each video.
class MainVideoDialog : public Component {
    COMPONENT(MainVideoDialog, Component)

public:
    List<Ref<UICheckItem>> items;
    List<int> giveItemIds, giveItemCnt;
    void onItemClick();

protected:
    void enabled() override;
};

// In battles with monsters, a video revives a dead player at once. A player who prefers to wait isn't asked again.
class ReviveMenu : public BattleListener {
    COMPONENT(ReviveMenu, BattleListener)

public:
    Ref<Label> text;
    void onPlay();
    void onClose();
    void onWait();

protected:
    void killed(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType) override;
    void update() override;

private:
    bool waits_ = false;
};

}
