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
    GloryReward reward_;    // a threshold of 0: all are taken
};

// A reward on the glory track, with the part of the bar that leads to it.
class BonusGlory : public Component {
    COMPONENT(BonusGlory, Component)

public:
    Ref<Image> portrait;
    Ref<Sprite> icon, bar;
    Ref<Label> title, state, labelGlory;
    Ref<Object> ok, locked, here;
    Ref<Label> gloryScore;    // beside the mark of where the player is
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

// Tells a newcomer of it. The head panel shows this until he has been on the page.
class GoToGlory : public Component {
    COMPONENT(GoToGlory, Component)

public:
    Ref<Label> nikName, glory;

protected:
    void enabled() override;
};

// The page of the glory track. Its rewards are taken in their order.
class GloryMenu : public Component {
    COMPONENT(GloryMenu, Component)

public:
    Ref<Grid> grid;
    Asset<Template> bonusTemplate;    // with a BonusGlory
    Ref<CenterOnChild> centr;
    Ref<Object> toLeft, toRight;    // lead back to the reward that can be taken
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
