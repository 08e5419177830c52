#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "game/hud/ScoreBoard.h"
#include "game/ui/PagePanel.h"

namespace tess {

class EndGameStats;
class Json;

// The end of a battle: the winner, the final table, the player's place, and the way home. Gains count up.
class EndRoundNewDialog : public Component {
    COMPONENT(EndRoundNewDialog, Component)

public:
    void Open(Asset<EndGameStats> stats, int endGameTime, const std::string& endGameTitle);
    void exitDialog();      // to what the battle has changed for the player
    void _exitDialog();     // home, over the report of a mission that was won and the video that doubles its coins
    void onEndMission(const Json& answer);
    static const std::string& RankName(int level);

    Ref<Label> TitleLable, timeLabel;
    Ref<Sprite> band;    // behind the title, in the winner's colour
    Ref<ScoreBoard> table;
    Ref<Label> place, kills, deaths, ratio;

    // The gains that the server books
    Ref<Object> gains;
    Ref<ProgressBar> expSlider;
    Ref<Label> expLabel, rankName, moneyLabel;
    Ref<Image> rankTexture;
    Ref<Button> x2;    // a video for the same coins once more
    Ref<PagePanel> bonusesContainer;
    Asset<Template> bonusTemplate;    // with a BonusItem
    float showFullTime = 2;           // seconds in which the experience counts up

protected:
    void enabled() override;
    void update() override;

private:
    Name winnersLook() const;
    void showOwnRow();
    void showExperience(int level, float gained);
    bool hasWonMission() const;
    void leaveMission();
    void doubleCoins();

    Asset<EndGameStats> stats_;
    float startTime_ = 0;
    enum class Report { none, underWay, done } report_ = Report::none;
    bool isFirstVictory_ = false;
    bool doubles_ = false;    // he has pressed x2
};

}
