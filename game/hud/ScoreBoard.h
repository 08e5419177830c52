#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/core/Tess.h"
#include "game/hud/hudValues.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/ui/TabRow.h"

#include <map>

namespace tess {

std::string ratioOf(int frags, int deaths);

// Rows of players below one object, kept from frame to frame.
class PlayerRows {
public:
    // The object's layout puts them in order. `isListed` picks the players.
    template<class Condition>
    int show(Object& container, const Asset<Template>& row, Condition isListed) {
        begin();
        for (const auto& player : Tess::BCS->playersInfo) {
            if (isListed(player)) add(container, row, player);
        }
        return end();
    }
    Ref<TabRow> row(int id) const;

private:
    void begin() { seen_.clear(); }
    void add(Object& container, const Asset<Template>& row, const Battle::PlayerInfo& player);
    int end();
    std::map<int, Ref<TabRow>> _dict;    // by network id
    std::vector<int> seen_;
};

// Base of the tables, with the title of the battle above the rows.
class Tab : public BattleListener {
    COMPONENT(Tab, BattleListener)

public:
    Asset<Template> rowTemplate;
    Ref<Label> title, mapname, timer;
    bool isFinal = false;    // stays as the battle has ended

    // The timer shows the battle's own clock; without one it stays empty.
    void battleBegan() override { timer->setText(""); }
    void timeLeft(int seconds) override { timer->setText(HUDTimer::textOf(seconds)); }
    void fuseBurns(int seconds) override { timeLeft(seconds); }

protected:
    void enabled() override { UpdateTitle(); }
    void update() final;
    virtual void showPlayers() {}
    void UpdateTitle();
};

class DmTab : public Tab {
    COMPONENT(DmTab, Tab)

public:
    Ref<Object> container;
    Ref<Object> secondHead;    // where players stand in two columns

protected:
    void showPlayers() override;

private:
    PlayerRows rows_;
};

class TabHead : public Component {
    COMPONENT(TabHead, Component)

public:
    Ref<Label> title, info;
};

class TeamTab : public Tab {
    COMPONENT(TeamTab, Tab)

public:
    List<Ref<Object>> containers;    // by team
    List<Ref<TabHead>> heads;

protected:
    void showPlayers() override;

private:
    void UpdateCol(size_t team);
    std::map<size_t, PlayerRows> rows_;
};

// The table of players, while its key is held.
class ScoreBoard : public Component {
    COMPONENT(ScoreBoard, Component)

public:
    Ref<Tab> dm, team;

protected:
    void enabled() override { BeginGame(); }

private:
    void BeginGame();
    Ref<Tab> tabOf(GameType type) const;
};

}
