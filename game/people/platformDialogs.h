#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "game/platform/records.h"

// Dialogs about the player's account on his platform.
namespace tess {

// The social missions of the player's network, and the reward for all of them.
class ViralDialog : public Component {
    COMPONENT(ViralDialog, Component)

public:
    List<Ref<Object>> missions;    // rows, each with a mark, a text and a button
    Ref<Label> money1;
    Ref<Grid> items;                 // the rewards
    Asset<Template> itemTemplate;    // has an ItemDescIcon
    Ref<Button> collect;

    void onMissionClick();
    void onPostClick();
    void OnViralMissionDone(int mission);
    void TakeBonus();
    void OnTakeBonus(const std::string& answer);

protected:
    void enabled() override;
    void update() override;

private:
    uint32_t doneMissions() const;    // a bit for each mission
    void showState();
    List<SnMissionDesc> _missions;
    uint32_t shown_ = 0;    // the missions that are marked as done
};

// Asks for the player's opinion of the game. The setting "rateapp" keeps the answer: 0 no, 1 yes.
class RateappDialog : public Component {
    COMPONENT(RateappDialog, Component)

public:
    Ref<Button> YESbutton, NObutton;
    void onRateClick();

protected:
    void enabled() override;
    void disabled() override;

private:
    bool _rateClick = false;
};

// Picture, name and id of the player on his platform.
class ProfileInfo : public Component {
    COMPONENT(ProfileInfo, Component)

public:
    Ref<Image> tx;
    Ref<Label> name, uid;

protected:
    void enabled() override;
};

}
