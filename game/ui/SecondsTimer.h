/*
 * Offers a text for a remaining time, and a component that adds up frame times to count down.
 */
#pragma once

#include "engine/ui/Label.h"

namespace tess {

std::string countdown(double seconds);    // "26:07:59"

// Counts a number of seconds down to 0.
class SecondsTimer : public Component {
    COMPONENT(SecondsTimer, Component)

public:
    int timersecond = 0;
    Ref<Label> label;
    void ResetTimer(int seconds);

protected:
    void update() override;

private:
    // Time gathered since the last step.
    float secondgametime = 0;
};

}
