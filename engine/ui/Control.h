#pragma once

#include "engine/ui/Look.h"
#include "engine/ui/StandIn.h"

namespace tess {

// What can be pressed. The sprite on its object shows the state. Disabled it is grey and dead.
class Control : public Component {
    COMPONENT(Control, Component)

public:
    State state() const;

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
};

}
