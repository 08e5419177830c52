#pragma once

#include "engine/ui/Look.h"
#include "engine/ui/StandIn.h"

namespace tess {

// Base of everything that can be pressed. The sprite on its object shows the state. A disabled control is grey.
class Control : public Component {
    COMPONENT(Control, Component)

public:
    State state() const;
    void outline(bool on);    // the keys are on it
    bool isOutlined() const { return isOutlined_; }
    virtual bool takesFingers() const { return true; }    // and has to be large enough for them

protected:
    virtual bool isChosen() const { return false; }    // shows as selected
    virtual void hover(bool over);
    virtual void press(bool down);
    void showState();

    void created() override { showState(); }
    void enabled() override { showState(); }
    void disabled() override;

private:
    bool isHovered_ = false;
    bool isPressed_ = false;
    bool isOutlined_ = false;
};

}
