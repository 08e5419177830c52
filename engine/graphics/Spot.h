#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Texture.h"

namespace tess {

// A round picture on clear ground: glows, puffs of smoke, bullet holes.
//
//     <Spot pixels="16" smooth="false" colors="#10141c #10141c #343a4680 #343a4600" noise="0.4"/>
class Spot : public Texture {
    RECORD(Spot, Texture)

public:
    Spot();

    List<Color> colors{Color{1, 1, 1, 1}, Color{1, 1, 1, 0}};    // from the middle to the rim
    float falloff = 1;                                           // above 1 the bright middle is smaller
    int rays = 0;                                                // number of rays, for a star
    float noise = 0;                                             // how ragged the rim is, 0 to 1

    int pixels() const { return pixels_; }    // width and height of a frame
    void setPixels(int pixels);
    int frames() const { return frames_; }    // frames stand side by side, each with its own noise
    void setFrames(int frames);

protected:
    Picture make() const override;

private:
    int pixels_ = 64, frames_ = 1;
};

const Asset<Texture>& softGlow();    // a white glow for lamps

}
