#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"

// Buttons and marks with several states.
namespace tess {

// A button that shows another sprite while it is on.
class ToggleButton : public Component {
    COMPONENT(ToggleButton, Component)

public:
    Name mNormalSprite;    // sprite of the button while it is on
    bool value() const { return value_; }
    virtual void setValue(bool on);

protected:
    void created() override;

private:
    Ref<Button> button;
    Name _SavedNormalSprite;
    bool value_ = false;
};

// A click changes the state and the text.
class ToggleTextButton : public ToggleButton {
    COMPONENT(ToggleTextButton, ToggleButton)

public:
    static inline Ref<ToggleTextButton> current;    // the button whose handlers run
    Ref<Label> label;
    List<std::string> states;    // texts for off and on
    Delegates onChange;
    void setValue(bool on) override;

private:
    void click();
};

// Shows one of several objects and hides the others.
class ToggleState : public Component {
    COMPONENT(ToggleState, Component)

public:
    List<Ref<Object>> objects;
    int state() const { return state_; }
    void setState(int state);    // an unknown state changes nothing
    Ref<Object> current() const;

protected:
    void start() override { show(); }

private:
    void show();
    int state_ = 0;
};

// A click selects the next of several pictures. Each picture has its own hint.
class DayToggle : public Component {
    COMPONENT(DayToggle, Component)

public:
    static inline Ref<DayToggle> current;    // the toggle that has changed last
    Ref<Sprite> sprite;
    List<Name> states;
    List<std::string> hints;
    int state = 0;
    Delegates onChange;

private:
    void click();
    void showHint(bool on);
};

// Shows one icon while the button can be pressed, and another one while it can't.
class UIToggleIcon : public Component {
    COMPONENT(UIToggleIcon, Component)

public:
    Ref<Object> enabledSprite, disabledSprite;

protected:
    void start() override;
};

// Gives a text the colour of its toggle's state.
class UIToggleTextColor : public Component {
    COMPONENT(UIToggleTextColor, Component)

public:
    Ref<Label> target;
    Color idle{1.1f, 1.1f, 1.1f, 1}, pressed{1.05f, 1.05f, 1.05f, 1};

protected:
    void created() override;
};

// A row of a check list.
class UICheckItem : public Component {
    COMPONENT(UICheckItem, Component)

public:
    Ref<Sprite> check, itemSprite;
    Ref<Widget> item;
    Ref<Label> label;
};

}
