#pragma once

#include "engine/ui/StandIn.h"

namespace tess {

class Label;

// The one hint of a screen: a text beside the pointer, for as long as it is shown. It stands on an object that is a frame
// with a label in it.
class Tooltip : public Component {
    COMPONENT(Tooltip, Component)

public:
    static void show(const std::string& text);    // an empty one hides it
    static void hide() { show(""); }

    Ref<Label> label;

protected:
    void created() override;
    void update() override { place(); }    // its text may have changed
    void destroyed() override;

private:
    void place();
    static Ref<Tooltip> shared_;
};

// Shows a hint while the pointer rests on its object, or a finger.
class Hint : public Component {
    COMPONENT(Hint, Component)

public:
    std::string text;

private:
    void show(bool on);
};

}
