#pragma once

#include "engine/ui/ProgressBar.h"
#include "engine/ui/Widget.h"

namespace tess {

// A bar whose value the player sets, by a press or by dragging.
class Slider : public ProgressBar {
    COMPONENT(Slider, ProgressBar)

public:
    static Slider& standIn() { return standInFor<Slider>(); }

    int steps = 0;             // 0: every value; 5: only 0, 0.25, 0.5, 0.75 and 1
    bool isUpright = false;    // from the top down
    Ref<Widget> thumb;
    bool takesFingers() const override { return true; }

    void move(int steps);    // as the arrow keys do

protected:
    void hover(bool over) override;
    void press(bool down) override;
    void showValue() override;
    virtual void moveTo(float place) { setValue(place); }    // where the pointer is, from 0 to 1
    float pointerPlace() const;

private:
    void drag() { moveTo(pointerPlace()); }
};

}
