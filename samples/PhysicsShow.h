#pragma once

#include "engine/physics/Ragdoll.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Template.h"

namespace tess::samples {

// Throws a copy of something with a body wherever its object looks: at a click, or when it is told to.
class Thrower : public Component {
    COMPONENT(Thrower, Component)

public:
    Asset<Template> thing;
    float speed = 14;    // metres a second

    void Throw();

protected:
    void update() override;
};

// Goes off a moment after it first hit something.
class Bomb : public Component {
    COMPONENT(Bomb, Component)

public:
    Asset<Template> effect;
    float fuse = 0.7f;    // seconds
    float strength = 12000;
    float radius = 5;

    void Explode();

protected:
    void collisionEntered(Collider&) override;
};

// Is knocked down by what explodes near it, and gets up again.
class Dummy : public Component {
    COMPONENT(Dummy, Component)

public:
    void Fall();
    void GetUp();
};

// Goes up and down between its place and one above it, and carries who stands on it.
class Elevator : public Component {
    COMPONENT(Elevator, Component)

public:
    float height = 3;
    float period = 8;    // seconds up and down

protected:
    void start() override;
    void fixedUpdate() override;

private:
    Vector3 bottom_{0};
};

// Shows its lamp while somebody stands in the trigger on its object.
class Doormat : public Component {
    COMPONENT(Doormat, Component)

public:
    Ref<Object> lamp;

protected:
    void triggerEntered(Collider&) override { lamp->setActive(++guests_ > 0); }
    void triggerLeft(Collider&) override { lamp->setActive(--guests_ > 0); }

private:
    int guests_ = 0;
};

}
