#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/CenterOnChild.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/server/gloryTrack.h"

namespace tess {

// The name and the picture of a reward.
std::string nameOf(const GloryReward& reward);
void showPicture(const GloryReward& reward, Image& portrait, Sprite& icon);

// Shows the next reward of the glory track, and the glory that is missing.
class NextGlory : public Component {
    COMPONENT(NextGlory, Component)

public:
    Ref<Image> portrait;
    Ref<Sprite> icon, ground;
    Ref<Label> title, state;

protected:
    void enabled() override;
    void update() override;

private:
    GloryReward reward_;    // threshold 0: all rewards are taken
};

// A reward on the glory track, with its part of the bar.
class BonusGlory : public Component {
    COMPONENT(BonusGlory, Component)

public:
    Ref<Image> portrait;
    Ref<Sprite> icon, bar;
    Ref<Label> title, state, labelGlory;
    Ref<Object> ok, locked, here;
    Ref<Label> gloryScore;    // the player's glory, at the mark of his position
    Ref<Button> take;

    void Fill(const GloryReward& reward, int thresholdBefore);
    bool canOpen() const;
    const GloryReward& reward() const { return reward_; }
    void OnOpen();

protected:
    void update() override;

private:
    GloryReward reward_;
    int before_ = 0;
};

// Points a new player to the glory track. The head panel shows it until the player has opened that page.
class GoToGlory : public Component {
    COMPONENT(GoToGlory, Component)

public:
    Ref<Label> nikName, glory;
    void UpdateName(const std::string&) { enabled(); }

protected:
    void enabled() override;
};

// The page of the glory track. Players take the rewards in their order.
class GloryMenu : public Component {
    COMPONENT(GloryMenu, Component)

public:
    Ref<Grid> grid;
    Asset<Template> bonusTemplate;    // has a BonusGlory
    Ref<CenterOnChild> centr;
    Ref<Object> toLeft, toRight;    // scroll back to the reward that can be taken
    Ref<Label> gloryScore;

    void MoveToChar(int character);
    void MoveToNext();

protected:
    void enabled() override;
    void update() override;
    void disabled() override;

private:
    Ref<BonusGlory> next() const;
    int shownFrames_ = 0;
    int step_ = 0;    // the threshold of the next reward
};

}
