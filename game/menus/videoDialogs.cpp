#include "game/menus/videoDialogs.h"

#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/HomeMenu.h"
#include "game/menus/OpenChestDialog.h"
#include "game/platform/IPlatform.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2UI.h"
#include "game/ui/pictures.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace tess {

void watch(std::function<void()> pay, std::function<void(AdvertResult)> otherwise) {
    constexpr float untilTheNext = 300;    // seconds until the next advert that the player hasn't asked for
    if (!AdvertService::isReady(AdvertService::rewarded)) return Tes2UI::MessageBox(Localize::ui_noAD);
    AdvertService::Show(AdvertService::rewarded, untilTheNext,
                        [pay = std::move(pay), otherwise = std::move(otherwise)](AdvertResult result) {
                            result == AdvertResult::finished ? pay() : otherwise(result);
                        });
}

namespace {

struct Reward {
    FastInventar thing;
    int count;
};
const std::array<Reward, 5> rewards = {{{{InventarType::money, 0}, 50},
                                        {{InventarType::money, 0}, 100},
                                        {{InventarType::money, 0}, 150},
                                        {{InventarType::money, 0}, 200},
                                        {{InventarType::items, commonChest}, 1}}};
constexpr const char *stepKey = "rv.turn", *dayKey = "rv.dayA";

std::string today() { return DateTime::utcNow().shortDate(); }

}

void VideoGoldDialog::describe(Describe<VideoGoldDialog>& dialog) { dialog.method("onBank", &VideoGoldDialog::onBank); }

void VideoGoldDialog::onBank() {
    object().setActive(false);
    watch([] { Tess::SS->giveGold(gold); });
}

// Five videos a day

void RevarderVideoDialog::describe(Describe<RevarderVideoDialog>& dialog) {
    dialog.field("take", &RevarderVideoDialog::take)
        .field("progress", &RevarderVideoDialog::progress)
        .field("turns", &RevarderVideoDialog::turns)
        .field("labelDay", &RevarderVideoDialog::labelDay)
        .method("onVideoClick", &RevarderVideoDialog::onVideoClick);
}

int RevarderVideoDialog::stepsToday() { return settings().getText(dayKey) == today() ? settings().getInt(stepKey) : 0; }

void RevarderVideoDialog::Show() {
    const int step = stepsToday();
    Tess::SS->SendStat("Advertising step " + std::to_string(step));
    take->setEnabled(step < std::ssize(rewards));
    progress->setValue(static_cast<float>(step - 1) / 4);
    for (int i = 0; i < std::ssize(turns); ++i) {
        const Reward& reward = rewards[static_cast<size_t>(i)];
        turns[i]->check->object().setActive(i < step);
        turns[i]->itemSprite->setSprite(pictureOf(reward.thing));
        turns[i]->label->setText(std::to_string(reward.count));
        labelDay[i]->setColor(i < step ? Color{1, 0.82f, 0.29f, 1} : Color{1, 1, 1, 1});
    }
}

void RevarderVideoDialog::onVideoClick() {
    watch([dialog = Ref(*this), step = stepsToday()] {
        if (dialog && step < std::ssize(rewards)) dialog->watched(step);
    });
}

void RevarderVideoDialog::watched(int step) {
    const Reward& reward = rewards[static_cast<size_t>(step)];
    if (reward.thing.is(InventarType::money))
        Tess::SS->giveGold(reward.count);
    else
        Tess::SS->giveItem(reward.thing, reward.count,
                           {*Tess::GPS, [reward] { OpenChestDialog::openOwned(reward.thing.Num); }});
    settings().set(stepKey, step + 1);
    settings().set(dayKey, today());
    if (HomeMenu::homeMenu) HomeMenu::homeMenu->ShowADButton();
    Show();
}

// Things for videos

void MainVideoDialog::describe(Describe<MainVideoDialog>& dialog) {
    dialog.field("items", &MainVideoDialog::items)
        .field("giveItemIds", &MainVideoDialog::giveItemIds)
        .field("giveItemCnt", &MainVideoDialog::giveItemCnt)
        .method("onItemClick", &MainVideoDialog::onItemClick);
}

void MainVideoDialog::enabled() {
    for (size_t i = 0; i < items.size(); ++i) {
        items[i]->itemSprite->setSprite(pictureOf({InventarType::items, giveItemIds[i]}));
        items[i]->label->setText(nameOf({InventarType::items, giveItemIds[i]}) + " x" + std::to_string(giveItemCnt[i]));
    }
}

void MainVideoDialog::onItemClick() {
    const auto row = std::ranges::find_if(items, [](const Ref<UICheckItem>& item) {
        return Button::current && Button::current->object().isBelow(item->object());
    });
    if (row == items.end()) return;
    const size_t i = static_cast<size_t>(row - items.begin());
    object().setActive(false);
    watch([item = giveItemIds[i], count = giveItemCnt[i]] { Tess::IS->giveItem(item, count); });
}

// Coming back to life

void ReviveMenu::describe(Describe<ReviveMenu>& menu) {
    menu.field("text", &ReviveMenu::text)
        .method("onPlay", &ReviveMenu::onPlay)
        .method("onClose", &ReviveMenu::onClose)
        .method("onWait", &ReviveMenu::onWait);
}

// The menu offers a video only if the battle goes on without the player, and if his next life begins after its end.
void ReviveMenu::killed(const Ref<PlayerScript>&, const Ref<PlayerScript>& victim, int) {
    constexpr float lengthOfVideo = 10;    // seconds
    const bool isAsked = rules().traits().hasMonsters && !Tess::GPS->isVIP() && !waits_ && Tess::SN->showsVideos();
    if (!isAsked || !victim || victim != Tess::BCS->ps || !rules().teamOfNextLife(*victim)) return;
    if (victim->nextRespawnTime - gameTime() > lengthOfVideo) object().setActive(true);
}

void ReviveMenu::update() {
    const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
    const float left = avatar && avatar->dead ? avatar->nextRespawnTime - gameTime() : 0;
    const bool waits = left > 0 && rules().teamOfNextLife(*avatar);    // an open dialog would delay the next life
    if (text) {
        const bool isRescued = Tess::BCS && Tess::BCS->gameType == GameType::survival;
        const std::string when = Localize::T(isRescued ? "You will be back in {0} s, or as soon as a friend reaches you."
                                                       : "You will be back in {0} s.");
        const std::string video =
            Localize::T("A short video brings you back at once. If you break it off, you leave the battle.");
        text->setText(formatText(when, static_cast<int>(std::ceil(left))) + " " + video);
    }
    if (!waits || Tess::BCS->gameProcess != Battle::GameProcess::game) object().setActive(false);
}

// A video that fails changes nothing. A player who breaks it off leaves the battle, as the dialog says.
void ReviveMenu::onPlay() {
    object().setActive(false);
    const auto isWaiting = [] {
        return Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::game && Tess::BCS->ps && Tess::BCS->ps->dead;
    };
    watch(
        [isWaiting] {
            if (isWaiting()) Tess::BCS->Revive();
        },
        [isWaiting](AdvertResult result) {
            if (result == AdvertResult::skipped && isWaiting()) Tess::BCS->EndGame(EndGameType::exit, true);
        });
}

void ReviveMenu::onWait() {
    waits_ = true;
    object().setActive(false);
}

void ReviveMenu::onClose() {
    object().setActive(false);
    Tess::BCS->EndGame(EndGameType::exit, true);
}

}
