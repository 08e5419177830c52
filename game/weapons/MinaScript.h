#pragma once

#include "engine/scene/Template.h"
#include "game/referee/Hazard.h"
#include "game/weapons/PlacedDevice.h"

namespace tess {

// A mine. Foes and the blasts of other mines set it off. The foe's client reports the step. The client that runs the mine
// deals the damage, so that each victim is hurt once.
class MinaScript : public PlacedDevice, public Hazard {
    COMPONENT(MinaScript, PlacedDevice)

public:
    float activationTime = 5;    // seconds until it is armed
    float explosionRadius = 4, damage = 60;
    Harm harm() const override;
    Asset<Template> explosion;

    void ApplyDamage(const Asset<DamageMessage>& hit);

protected:
    void created() override;
    void goOff() override;
    void triggerEntered(Collider& other) override;

private:
    void reachNeighbours() const;

    float activeStartTime = 0;
    bool wasReached_ = false;    // by the blast of another mine, which sets it off before it is armed
};

}
