#pragma once

#include "engine/base/List.h"
#include "engine/base/format.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

// Small displays of the battle screen. Other components set their values.
namespace tess {

class HUDBar : public Component {
    COMPONENT(HUDBar, Component)

public:
    static HUDBar& standIn() { return standInOf<HUDBar>(); }

    Ref<Label> label;
    Ref<ProgressBar> bar;
    std::string format;           // text in which {0} stands for the number
    bool showOneMinus = false;    // the label shows the missing part instead
    float value() const { return _value; }
    void setValue(float value);
    float maxvalue() const { return _maxvalue; }
    void setMaxvalue(float value);

private:
    void redraw();
    float _value = -1, _maxvalue = 100;
};

// Shows a number or a text.
class HUDValue : public Component {
    COMPONENT(HUDValue, Component)

public:
    static HUDValue& standIn() { return standInOf<HUDValue>(); }
    Ref<Label> lable;
    Ref<tess::Sprite> sprite;
    const std::string& value() const { return _cachedValue; }
    void setValue(const std::string& text);
    void setValue(int number) { setValue(inThousands(number)); }

private:
    std::string _cachedValue;
};

class HUDTimer : public Component {
    COMPONENT(HUDTimer, Component)

public:
    static HUDTimer& standIn() { return standInOf<HUDTimer>(); }
    Ref<Label> label;
    int timer() const { return _timer; }    // in seconds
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
    Ref<Label> label, labeltotal;    // rounds in the gun, and in reserve
    Ref<tess::Sprite> sprite;
    List<Name> names;    // pictures, by kind of ammunition
};

// Shows how much is left of the tasks, and each step towards the goals of the day.
class HUDTasks : public BattleListener {
    COMPONENT(HUDTasks, BattleListener)

public:
    static HUDTasks& standIn() { return standInOf<HUDTasks>(); }
    Ref<Grid> grid;
    Ref<HUDTimer> timer;      // of a task to stay alive
    Ref<HUDValue> counter;    // of a task to kill
    Ref<Label> timerTask, counterTask;
    Asset<Template> stepTemplate;    // a row with a text and a mark for finished steps
    float shownFor = 4;              // seconds
    void taskMoved(const std::string& what, int reached, int goal) override;
    void killsLeft(const std::string& task, int kills) override;
    void secondsLeft(const std::string& task, int seconds) override;

protected:
    void update() override;

private:
    struct Step {
        std::string what;
        Ref<Object> line;
        float until;
    };
    std::vector<Step> steps_;
    float timerUntil_ = 0, counterUntil_ = 0;    // game times; both are told in each frame
};

}
