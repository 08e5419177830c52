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

// The page of missions: the chosen one with its place, its goal and what it brings, and below it all of them. They open one
// after the other, or for coins.
class MissionTab : public Component {
    COMPONENT(MissionTab, Component)

public:
    Ref<Label> title, desc, mission, money1;
    Ref<Sprite> missionType;
    Ref<Image> preview;
    Ref<Button> play;
    Ref<HUDValue> players;    // who is in rooms of this mission
    Ref<Object> mlock;        // shown in place of the button that plays it
    Ref<Grid> bonus, container;
    Asset<Template> bonusTemplate, itemTemplate;    // with an ItemDescIcon, with a MissionItem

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

// Opens a mission for coins before the one ahead of it is done.
class UnlockMissionDialog : public Component {
    COMPONENT(UnlockMissionDialog, Component)

public:
    Ref<Label> label;
    Ref<PriceButton> price;
    int needGold = 1000;
    std::string itemCode;    // "m12", set before it opens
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
    Asset<Template> itemTemplate;    // with an ItemDescIcon
    Ref<Object> post;                // shown where the platform has a wall
    void Open(int missionId);
    void postAndExit();
    void exitDialog();

private:
    int _missionId = 0;
};

// The goal, in the menu of a battle.
class MissionPause : public Component {
    COMPONENT(MissionPause, Component)

public:
    Ref<Label> mission;

protected:
    void enabled() override;
};

}
