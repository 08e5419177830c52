#include "engine/graphics/Light.h"

namespace tess {

namespace {
std::vector<Light*> liveLights;
}

void Light::describe(Describe<Light>& light) {
    light.field("color", &Light::color)
        .field("intensity", &Light::intensity)
        .field("range", &Light::range)
        .field("perPixel", &Light::perPixel);
}

const std::vector<Light*>& Light::live() { return liveLights; }
void Light::enabled() { liveLights.push_back(this); }
void Light::disabled() { std::erase(liveLights, this); }

}
