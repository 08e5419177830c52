/*
 * Runs the screen between the end of a round and the rewards. roundEnded() copies the players into
 * rows and opens the window; update() then refreshes the table twice a second and, after a short
 * suspense, names the best player and shows him in BestPlayerRoom. The best player and his likes
 * are kept in the battle's Intermission, while the rows and the timers belong to the dialog. The
 * button or the end of the time closes the window and opens the rewards.
 */
#include "game/hud/BestPlayerDialog.h"

#include "engine/net/NetworkView.h"
#include "engine/net/Realtime.h"
#include "engine/ui/Grid.h"
#include "game/battle/Intermission.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/hud/BestPlayerRoom.h"
#include "game/hud/RewardPlayerDialog.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float shownFor = 7, suspense = 1.5f;    // seconds

// Can be called only while a battle exists, as the slot isn't tested here.
Intermission& intermission() { return *Tess::BCS->get<Intermission>(); }

}

void TabHide::describe(Describe<TabHide>& row) {
    row.field("name", &TabHide::Name)
        .field("kill", &TabHide::Kill)
        .field("death", &TabHide::Death)
        .field("score", &TabHide::Score)
        .field("own", &TabHide::own)
        .field("best", &TabHide::best);
}

void TabHide::Create(const PlayerInfo& player, bool isBest) {
    Name->setText(player.Name);
    Kill->setText(std::to_string(player.Frags));
    Death->setText(std::to_string(player.Deaths));
    Score->setText(std::to_string(player.Score));
    // Both marks are optional in the row's template.
    if (own) own->setActive(player.onlineId == Tess::BCS->playerId());
    if (best) best->setActive(isBest);
}

void BestPlayerDialog::describe(Describe<BestPlayerDialog>& dialog) {
    dialog.field("window", &BestPlayerDialog::window)
        .field("ConteinerPlayer", &BestPlayerDialog::ConteinerPlayer)
        .field("PlayerTab", &BestPlayerDialog::PlayerTab)
        .field("NamePlayerLabel", &BestPlayerDialog::NamePlayerLabel)
        .field("LikeLabel", &BestPlayerDialog::LikeLabel)
        .field("LikeButton", &BestPlayerDialog::LikeButton)
        .field("LeftWindows", &BestPlayerDialog::LeftWindows)
        .field("LoadIco", &BestPlayerDialog::LoadIco)
        .field("timeLeft", &BestPlayerDialog::timeLeft_)
        .method("LikePlayer", &BestPlayerDialog::LikePlayer)
        .method("OnNextClick", &BestPlayerDialog::OnNextClick)
        .remote("_LikeSunchronus", &BestPlayerDialog::_LikeSunchronus, From::anyone);
}

void BestPlayerDialog::roundEnded(int, int) {
    PlayerList.clear();
    for (const Ref<PlayerScript>& player : intermission().Players) player->tell(PlayerList.emplace_back());
    intermission().BestPlayer = {};
    intermission().BestPlayerLikes = 0;
    liked_.clear();
    OnShow = true;
    OnShowBestPlayer = false;
    startedAt_ = gameTime();
    // Zero lets the next update() fill the table at once.
    nextList_ = 0;
    BestPlayerRoom::clear();
    window->setActive(true);
    LeftWindows->setActive(false);
    LoadIco->setActive(true);
}

void BestPlayerDialog::nextRound() {
    OnShow = false;
    window->setActive(false);
}

void BestPlayerDialog::OnNextClick() {
    // The button and the timer both end here, and the exchange lets only the first one through, so
    // the rewards open once. After nextRound() a late click does nothing.
    if (!std::exchange(OnShow, false)) return;
    window->setActive(false);
    for (const Ref<RewardPlayerDialog>& rewards : world().all<RewardPlayerDialog>()) rewards->ShowDialog();
}

void BestPlayerDialog::update() {
    if (!OnShow) return;
    const float gone = gameTime() - startedAt_;
    // The bar runs down from 1 to 0: after 3.5 of the 7 seconds it stands at 0.5.
    timeLeft_->setValue(1 - gone / shownFor);
    LikeLabel->setText(std::to_string(intermission().BestPlayerLikes));
    if (gone >= shownFor) return OnNextClick();
    if (gameTime() < nextList_) return;
    nextList_ = gameTime() + 0.5f;    // by then the last numbers of other members have arrived
    listPlayers();
    if (gone < suspense || OnShowBestPlayer) return;
    // The rows have just been sorted, so the first one that still has an avatar is the best player
    // present. If there is none, the search is repeated after the next listing.
    const auto best = std::ranges::find_if(PlayerList, [](const PlayerInfo& row) { return bool(row.ps); });
    if (best != PlayerList.end()) BestPlayerClalculate(best->ps);
}

// Players with equal scores have the same order on all clients.
void BestPlayerDialog::listPlayers() {
    for (PlayerInfo& row : PlayerList) {
        // A row whose avatar has gone keeps the last numbers it was told.
        if (row.ps) row.ps->tell(row);
    }
    // The minus sign puts high scores first. Two players with 30 points and ids 5 and 2, and one
    // with 10 points, come out as id 2, id 5 and then the third.
    std::ranges::sort(PlayerList, {}, [](const PlayerInfo& row) { return std::pair(-row.Score, row.onlineId); });
    UITools::removeAllChildren(*ConteinerPlayer, true);
    for (const PlayerInfo& row : PlayerList)
        copy(PlayerTab, *ConteinerPlayer).get<TabHide>()->Create(row, row.ps == intermission().BestPlayer);
}

void BestPlayerDialog::BestPlayerClalculate(const Ref<PlayerScript>& player) {
    OnShowBestPlayer = true;
    // Makes the next update() rebuild the table without waiting, now that a row can be marked as
    // the best.
    nextList_ = 0;
    intermission().BestPlayer = player;
    LoadIco->setActive(false);
    LeftWindows->setActive(true);
    LikeButton->setActive(true);
    NamePlayerLabel->setText(player->playerName);
    BestPlayerRoom::show(player->looks->dress(), true);
}

void BestPlayerDialog::LikePlayer() {
    LikeButton->setActive(false);
    // The like is counted here because the call below goes to the others, who add it on their side
    // in _LikeSunchronus(). Outside a room it stays on this client.
    ++intermission().BestPlayerLikes;
    if (Ref<NetworkView> view = get<NetworkView>(); view && realtime().room())
        view->call("_LikeSunchronus", To::others, intermission().BestPlayerLikes);
}

// Each member can give one like.
void BestPlayerDialog::_LikeSunchronus(int, const CallInfo& info) {
    // The number that was sent isn't used: an accepted call adds exactly one. insert() reports
    // whether the sender is new in liked_, which roundEnded() empties. Likes that arrive while the
    // window is closed are dropped.
    if (OnShow && info.sender && liked_.insert(info.sender->number()).second) ++intermission().BestPlayerLikes;
}

}
