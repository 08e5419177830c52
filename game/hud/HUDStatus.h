#pragma once

#include "engine/scene/Template.h"
#include "game/hud/hudValues.h"

// What the running mode has to tell: a panel for each kind of game.
namespace tess {

class HUDStatus : public Component {
    COMPONENT(HUDStatus, Component)

public:
    static HUDStatus& standIn() { return standInOf<HUDStatus>(); }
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
    static HUDTeams& standIn() { return standInOf<HUDTeams>(); }
    List<Ref<HUDTeamScore>> teams;
    Ref<Grid> grid;    // of places that are all alike
    Ref<Widget> bg;    // as wide as all of them
    void BeginGame();
    void UpdateTeam(int team);

protected:
    void update() override;
};

// A star for each point that teams fight for, in the colour of who holds it.
class HudStars : public HUDStatus {
    COMPONENT(HudStars, HUDStatus)

public:
    static HudStars& standIn() { return standInOf<HudStars>(); }
    Asset<Template> starTemplate;
    Ref<Widget> bg;
    Ref<Grid> grid;
    List<Ref<tess::Sprite>> stars;
    void ShowStars(int count);
    void ToggleStar(int index, int team);    // −1: nobody's
};

}
