#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/rules/BattleListener.h"
#include "game/rules/PlayersTable.h"

#include <set>

namespace tess {

// A row of the table: a player of the ended round with his results.
class TabHide : public Component {
    COMPONENT(TabHide, Component)

public:
    Ref<Label> Name, Kill, Death, Score;
    Ref<Object> own, best;    // mark this client's player and the best player
    void Create(const PlayerInfo& player, bool isBest);
};

// Shows the best player after a round of the infection, with his likes and a table of all players. The rewards follow.
class BestPlayerDialog : public BattleListener {
    COMPONENT(BestPlayerDialog, BattleListener)

public:
    Ref<Object> window;
    Ref<Object> ConteinerPlayer;
    Asset<Template> PlayerTab;
    Ref<Label> NamePlayerLabel, LikeLabel;
    Ref<Object> LikeButton, LeftWindows, LoadIco;
    Ref<ProgressBar> timeLeft_;

    void roundEnded(int row, int winner) override;
    void nextRound() override;
    void OnNextClick();
    void LikePlayer();

protected:
    void update() override;

private:
    void listPlayers();
    void BestPlayerClalculate(const Ref<PlayerScript>& player);
    void _LikeSunchronus(int likes, const CallInfo& info);

    List<PlayerInfo> PlayerList;    // sorted, the best player first; players who leave keep their rows
    std::set<int> liked_;           // members who have already given their like
    float startedAt_ = 0, nextList_ = 0;
    bool OnShow = false, OnShowBestPlayer = false;
};

}
