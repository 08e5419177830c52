#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "game/hud/hudValues.h"
#include "game/progress/MissionDesc.h"
#include "game/ui/prices.h"

namespace tess {

// A tile in the row of missions.
class MissionItem : public Component {
    COMPONENT(MissionItem, Component)

public:
    Ref<Toggle> button;
    Ref<Image> preview;
    Ref<Label> label;
    Ref<Object> done, lock;
    void show(const MissionDesc& mission);
};

// The page of missions. It shows the place, the goal and the reward of the chosen mission, and below them a list of all
// missions. Each mission opens after the one before it, or for coins.
class MissionTab : public Component {
    COMPONENT(MissionTab, Component)

public:
    Ref<Label> title, desc, mission, money1;
    Ref<Sprite> missionType;
    Ref<Image> preview;
    Ref<Button> play;
    Ref<HUDValue> players;    // number of players in rooms of this mission
    Ref<Object> mlock;        // the lock; replaces the PLAY button
    Ref<Grid> bonus, container;
    Asset<Template> bonusTemplate, itemTemplate;    // have an ItemDescIcon and a MissionItem

    void onLeft() { display(index - 1); }
    void onRight() { display(index + 1); }
    void onItemClick();
    void onUnlock();
    void onPlay();
    void UnlockEvent();
    void UpdateCounter();

protected:
    void start() override;
    void enabled() override;

private:
    int firstShown() const;
    void display(int position);
    void showTiles();
    void showPictures();

    MissionDesc mi;
    int index = 0;
    std::vector<Ref<MissionItem>> tiles_;
};

// Sells access to a mission before the player has done the one before it.
class UnlockMissionDialog : public Component {
    COMPONENT(UnlockMissionDialog, Component)

public:
    Ref<Label> label;
    Ref<PriceButton> price;
    int needGold = 1000;
    std::string itemCode;    // for example "m12"; set before the dialog opens
    void onUnlock();

protected:
    void enabled() override;
};

// Shows the reward of the first victory in a mission. The server has booked it already.
class EndMissionDialog : public Component {
    COMPONENT(EndMissionDialog, Component)

public:
    Ref<Label> title, money1;
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has an ItemDescIcon
    Ref<Object> post;                // shown if the platform has posts
    // isDoubled: a video has brought the coins once more. `next` is a dialog that leaves the battle in place of this one.
    void Open(int missionId, bool isDoubled, const Ref<Object>& next);
    void postAndExit();
    void exitDialog();

private:
    int _missionId = 0;
    Ref<Object> next_;
};

// The goal of the mission, in the battle's menu.
class MissionPause : public Component {
    COMPONENT(MissionPause, Component)

public:
    Ref<Label> mission;

protected:
    void enabled() override;
};

}
