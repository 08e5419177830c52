#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Sprite.h"

#include <optional>

// Small parts of the battle screen that show a value which somebody else sets.
namespace tess {

class HUDBar : public Component {
    COMPONENT(HUDBar, Component)

public:
    static HUDBar& standIn() { return standInOf<HUDBar>(); }

    Ref<Label> label;
    Ref<ProgressBar> bar;
    std::string format;           // with {0} for the number
    bool showOneMinus = false;    // the label tells what is missing
    float value() const { return _value; }
    void setValue(float value);
    float maxvalue() const { return _maxvalue; }
    void setMaxvalue(float value);

private:
    void redraw();
    float _value = -1, _maxvalue = 100;
};

// A number or a text.
class HUDValue : public Component {
    COMPONENT(HUDValue, Component)

public:
    static HUDValue& standIn() { return standInOf<HUDValue>(); }
    Ref<Label> lable;
    Ref<tess::Sprite> sprite;
    void setValue(const std::string& text) { lable->setText(text); }
    void setValue(int number) { setValue(std::to_string(number)); }
};

class HUDTimer : public Component {
    COMPONENT(HUDTimer, Component)

public:
    static HUDTimer& standIn() { return standInOf<HUDTimer>(); }
    Ref<Label> label;
    int timer() const { return _timer; }    // seconds
    void setTimer(int seconds);
    void setColor(Color color) { label->setColor(color); }
    void Invalidate();
    static std::string textOf(int seconds);    // "02:05"

private:
    int _timer = 0;
};

class HUDAmmo : public Component {
    COMPONENT(HUDAmmo, Component)

public:
    static HUDAmmo& standIn() { return standInOf<HUDAmmo>(); }
    Ref<Label> label, labeltotal;    // in the gun, in reserve
    Ref<tess::Sprite> sprite;
};

// What the running mode has to tell.
class HUDStatus : public Component {
    COMPONENT(HUDStatus, Component)

public:
    static HUDStatus& standIn() { return standInOf<HUDStatus>(); }
    List<Ref<HUDValue>> values;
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
    void BeginGame();
    void UpdateTeam(int team);

protected:
    void update() override;
};

}
