#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The light, sky and air of a scene. If several are live, the last one counts.
//
//     <Environment hour="17.5" fogDensity="0.02"/>
class Environment : public Component {
    COMPONENT(Environment, Component)

public:
    // The live environment, or daylight in a scene without one.
    static Environment& current();

    // The colours of light: surfaces in the shade get `shade`, surfaces in the sun get `sun`, others a mixture.
    Color shade{0.34f, 0.40f, 0.56f, 1};
    Color sun{1.05f, 1.00f, 0.92f, 1};
    Color horizon{0.78f, 0.88f, 0.96f, 1};
    Color zenith{0.30f, 0.58f, 0.90f, 1};
    float clouds = 0.35f;    // the share of the sky that clouds cover

    bool fog = true;
    Color fogColor{0.78f, 0.88f, 0.96f, 1};
    float fogDensity = 0.016f;    // at 1 ÷ density metres the fog hides half of an object; up to half of that air is clear

    // Sets all colours to those of an hour of the day, 0 to 24.
    float hour() const { return hour_; }
    void setHour(float hour);

protected:
    void enabled() override;
    void disabled() override;

private:
    float hour_ = 12;
};

}
