#pragma once

#include "engine/base/List.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/rules/BattleListener.h"
#include "game/rules/RoundRecord.h"

namespace tess {

class HUDValue;
class SecondsTimer;

// Shows the player's gains of a round of the infection, until the next round begins.
class RewardPlayerDialog : public BattleListener {
    COMPONENT(RewardPlayerDialog, BattleListener)

public:
    Ref<Object> window;
    enum Row { infected, zombies, hidden, damage, likes };
    List<Ref<HUDValue>> Stats;
    enum Badge { found, escaped, winner };
    List<Ref<Object>> AnimStats;
    Ref<ProgressBar> XpProgress, XpBefore;    // experience with and without the gain of this round
    Ref<Label> XpNumber, Point, Dollar, Prestige, LEVEL, CharecterName;
    Ref<Label> winners;    // the side that has won
    Ref<Label> badgeOfWinner;
    Ref<Object> noGlory;    // tells a player who was caught why he earns no glory
    Ref<SecondsTimer> Timer;
    Ref<Object> waitLoadNewMap;    // shown while the next map is loading

    void ShowDialog();
    void OnExit();
    void roundEnded(int row, int winner) override;
    void nextRound() override;

protected:
    void update() override;

private:
    void SetInfo();
    void showBadge(Badge badge, bool shown);
    void showExperience(float gone);

    RoundRecord record_;
    int WinnerTeam = 0;
    bool OnShow = false;
    float shownAt_ = 0;
};

}
