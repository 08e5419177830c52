#pragma once

#include "engine/ui/Slider.h"

namespace tess {

// Shows which part of something long can be seen, and moves it.
class ScrollBar : public Slider {
    COMPONENT(ScrollBar, Slider)

public:
    static ScrollBar& standIn() { return standInFor<ScrollBar>(); }

    Ref<Widget> background;                       // its own widget when it has none
    Ref<Widget> foreground;                       // the part that is seen
    float barSize() const { return barSize_; }    // that part, 0 to 1
    void setBarSize(float size);

protected:
    void press(bool down) override;
    void showValue() override;
    void moveTo(float place) override;

private:
    float barSize_ = 1;
    float grip_ = 0;    // where on the foreground the pointer holds it
};

}
