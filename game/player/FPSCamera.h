#pragma once

#include "engine/scene/Component.h"

namespace tess {

class ArmedPawn;
class AudioListener;
class Camera;

// Draws the weapon in the own player's hands over the world, swaying with his steps. It sits above the avatar's camera.
class FPSCamera : public Component {
    COMPONENT(FPSCamera, Component)

public:
    Ref<Camera> playerView;
    Vector3 bobFreq{10, 5, 0}, bobAmp{3, 4, 0};
    float bobScale = 0.0006f;

protected:
    void start() override;
    void lateUpdate() override;

private:
    Ref<Camera> cameraComp;
    Ref<AudioListener> _au;
    Ref<ArmedPawn> _ps;
    Vector3 bob{0};
};

}
