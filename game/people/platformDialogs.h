#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "game/platform/records.h"

// What concerns the player's account on his platform.
namespace tess {

// What he can do for the game on his network, and the reward for all of it.
class ViralDialog : public Component {
    COMPONENT(ViralDialog, Component)

public:
    List<Ref<Object>> missions;    // rows, each with a mark, a text and a button
    Ref<Label> money1;
    Ref<Grid> items;                 // rewards
    Asset<Template> itemTemplate;    // with an ItemDescIcon
    Ref<Button> collect;

    void onMissionClick();
    void onPostClick();
    void OnViralMissionDone(int mission);
    void TakeBonus();
    void OnTakeBonus(const std::string& answer);

protected:
    void enabled() override;

private:
    void markMissions();
    List<SnMissionDesc> _missions;
};

// Asks what he thinks of the game. The answer is the setting "rateapp": 0 no, 1 yes.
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

// Who he is there.
class ProfileInfo : public Component {
    COMPONENT(ProfileInfo, Component)

public:
    Ref<Image> tx;
    Ref<Label> name, uid;

protected:
    void enabled() override;
};

}
