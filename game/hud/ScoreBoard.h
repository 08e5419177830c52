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

// Rows for players below one object. They are kept while the players stay.
class PlayerRows {
public:
    // Updates the rows of the players for whom `isListed` is true. The object's layout arranges them. Where more than `most`
    // players are listed, the table has only the first ones and the own player. Several columns are read one after the other.
    template<class Condition>
    int show(Object& container, const Asset<Template>& row, Condition isListed, size_t most = SIZE_MAX, size_t columns = 1) {
        std::vector<const Battle::PlayerInfo*> listed;
        for (const auto& player : Tess::BCS->playersInfo) {
            if (isListed(player)) listed.push_back(&player);
        }
        return show(container, row, most, columns, std::move(listed));
    }
    Ref<TabRow> row(int id) const;

private:
    int show(Object& container, const Asset<Template>& row, size_t most, size_t columns,
             std::vector<const Battle::PlayerInfo*> listed);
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
    bool isFinal = false;                // shows the final result and isn't updated any more
    int most = 15, mostOnPhones = 10;    // rows below each other that the screen has room for

    // The timer shows the battle's clock. In battles without one it leaves its room to the name of the map.
    void battleBegan() override { showClock(""); }
    void timeLeft(int seconds) override { showClock(HUDTimer::textOf(seconds)); }
    void fuseBurns(int seconds) override { timeLeft(seconds); }

protected:
    void enabled() override { UpdateTitle(); }
    void update() final;
    virtual void showPlayers() {}
    size_t rowsThatFit() const;
    void UpdateTitle();

private:
    void showClock(const std::string& time);
};

class DmTab : public Tab {
    COMPONENT(DmTab, Tab)

public:
    Ref<Object> container;
    Ref<Object> secondHead;    // heading of the second column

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

// Shows the table of players while the key is held.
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
