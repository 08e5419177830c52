#pragma once

#include "engine/scene/Template.h"
#include "game/referee/Hazard.h"
#include "game/weapons/PlacedDevice.h"

namespace tess {

class Light;
class Renderer;

// An explosive charge with a fuse. Its lamp blinks faster and faster.
class TNTScript : public PlacedDevice, public Hazard {
    COMPONENT(TNTScript, PlacedDevice)

public:
    float explosionTime = 5;    // seconds
    float explosionRadius = 4, damage = 60;
    Harm harm() const override;
    Asset<Template> explosion;
    Ref<Object> lamp;

    void DoExplosion();

protected:
    void created() override;
    void update() override;

private:
    void _DoExplosion(const CallInfo& info);
    void blink();

    float timeToExplosion = 0;
    bool hasExploded_ = false;
};

}
