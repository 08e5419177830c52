#pragma once

#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"
#include "game/weapons/flights.h"

namespace tess {

// A rocket. Each client flies its own copy, and only the copy of the shooter's client carries damage.
class RocketScript : public Component {
    COMPONENT(RocketScript, Component)

public:
    float flySpeed = 40;    // metres a second
    float explosionRadius = 10;
    bool isElectro = false;    // hurts only things that it touches, without a blast
    Asset<Template> explosion;
    Ref<Object> rocketView;

    void SetDamageParam(const Asset<DamageMessage>& hit);
    void Ignite();

protected:
    void created() override;
    void start() override;
    void update() override;
    void collisionEntered(Collider& other) override;

private:
    void end();

    Asset<DamageMessage> dm = make<DamageMessage>();
    bool dead = false;
    std::shared_ptr<Flight> flight_;
};

}
