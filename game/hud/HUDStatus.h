#pragma once

#include "engine/scene/Template.h"
#include "game/core/GameType.h"
#include "game/hud/hudValues.h"
#include "game/rules/BattleListener.h"

// The panels of the game types. Each one switches itself on when its type is played.
namespace tess {

class HUDStatus : public BattleListener {
    COMPONENT(HUDStatus, BattleListener)

public:
    List<Ref<HUDValue>> values;
};

class HUDMission : public HUDStatus {
    COMPONENT(HUDMission, HUDStatus)
};

class HUDTeamScore : public HUDValue {
    COMPONENT(HUDTeamScore, HUDValue)

public:
    static HUDTeamScore& standIn() { return standInOf<HUDTeamScore>(); }
    Ref<Widget> bg;    // marks the own team
};

class HUDTeams : public HUDStatus {
    COMPONENT(HUDTeams, HUDStatus)

public:
    List<Ref<HUDTeamScore>> teams;
    GameType gametype = GameType::none;    // game type of the panel; none: all types without zombies
    Ref<Grid> grid;                        // contains one place for each side
    Ref<Widget> bg;                        // as wide as all places together
    void battleBegan() override { object().setActive(false); }
    void avatarEntered() override;
    void teamChanged(int team) override;

protected:
    void update() override;
};

// Shows a star for each point of the map, in the colour of the side that holds it.
class HudStars : public HUDStatus {
    COMPONENT(HudStars, HUDStatus)

public:
    Asset<Template> starTemplate;
    Ref<Widget> bg;
    Ref<Grid> grid;
    List<Ref<tess::Sprite>> stars;
    Ref<Widget> here;    // marks the point at which the player stands
    void battleBegan() override { object().setActive(false); }
    void pointsHeld(const std::vector<int>& owners, int own) override;
    void ShowStars(int count);
    void ToggleStar(int index, int team);    // team −1: the point belongs to nobody
};

// Shows the next task of the own side. While the player has no opponents, it says that the battle waits for others.
class HUDOrder : public HUDStatus {
    COMPONENT(HUDOrder, HUDStatus)

public:
    List<Name> icons;    // by game type
    void battleBegan() override { order_.clear(); }
    void orderGiven(const std::string& what) override;
    void fightShown(bool on) override;    // a life begins or ends

protected:
    void update() override;

private:
    static bool waitsForOpponents();
    bool isKnown() const;
    std::string order_;
    float toldAt_ = 0;    // game time
};

// Shows the place of each side's flag. A flag away from home is highlighted.
class HUDFlags : public HUDStatus {
    COMPONENT(HUDFlags, HUDStatus)

public:
    List<Ref<Widget>> away;    // highlights behind the flags' states
    void battleBegan() override { object().setActive(false); }
    void flagsMoved(const std::vector<std::string>& where) override;
};

}
