#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "game/hud/ScoreBoard.h"
#include "game/ui/PagePanel.h"

namespace tess {

class EndGameStats;
class Json;

// The end of a battle: the winner, the final table, the player's rank, and the button to the menu. The gains count up.
class EndRoundNewDialog : public Component {
    COMPONENT(EndRoundNewDialog, Component)

public:
    void Open(Asset<EndGameStats> stats, int endGameTime, const std::string& endGameTitle);
    void exitDialog();     // shows the changes of the profile, and leaves from there
    void _exitDialog();    // leaves for the menu, or doubles the coins of a won mission before
    void onEndMission(const Json& answer);
    static const std::string& RankName(int level);

    Ref<Label> TitleLable, timeLabel;
    Ref<Sprite> band;    // behind the title, in the winner's colour
    Ref<ScoreBoard> table;
    Ref<Label> place, kills, deaths, ratio;
    Ref<Object> trophy;    // for the winners
    Ref<Object> shield;    // lies over the buttons at first, since players still fire when the dialog opens

    // Gains that the server adds to the profile
    Ref<Object> gains;
    Ref<ProgressBar> expSlider;
    Ref<Label> expLabel, rankName, moneyLabel;
    Ref<Image> rankTexture;
    Ref<Button> x2;    // offers a video that doubles the coins
    Ref<PagePanel> bonusesContainer;
    Asset<Template> bonusTemplate;    // has a BonusItem
    float showFullTime = 2;           // seconds in which the experience counts up

protected:
    void enabled() override;
    void update() override;

private:
    Name winnersLook() const;
    static const Battle::PlayerInfo* ownRow();
    bool hasWon() const;
    void showOwnResult();
    void showOwnCounts();
    void showExperience(float gained);
    bool hasWonMission() const;
    void leave(bool isDoubled = false);
    void doubleCoins();

    Asset<EndGameStats> stats_;
    float startTime_ = 0;
    int startExperience_ = 0;    // before the battle
    enum class Report { none, underWay, done } report_ = Report::none;
    bool isFirstVictory_ = false;
    enum class Way { menu, video, progress } way_ = Way::menu;    // where the pressed button leads
    void go(Way way);
    void goOn();
};

}
