#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Delegates.h"

namespace tess {

class Sprite;

// Shows a value from 0 to 1 by how much of its bar is filled.
class ProgressBar : public Control {
    COMPONENT(ProgressBar, Control)

public:
    static ProgressBar& standIn() { return standInFor<ProgressBar>(); }
    static Ref<ProgressBar> current;    // the one of the running handler

    float value() const { return value_; }
    void setValue(float value);

    Delegates onChange;
    Ref<Sprite> bar;
    bool takesFingers() const override { return false; }

protected:
    template<class T>
    static T& standInFor() {
        T& standIn = standInOf<T>();
        standIn.onChange.clear();
        return standIn;
    }
    void created() override;
    virtual void showValue();

private:
    float value_ = 0;
};

}
