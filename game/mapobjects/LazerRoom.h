#pragma once

#include "engine/base/Allowance.h"
#include "engine/scene/Template.h"
#include "game/rules/Pawn.h"

namespace tess {

// A room with moving lasers, which start when somebody uses the switch. The master decides which laser comes next.
class LazerRoom : public Component {
    COMPONENT(LazerRoom, Component)

public:
    // The start of a laser, and its possible targets.
    struct LaserPoint {
        Ref<Object> point;
        List<Ref<Object>> lookTarget;
        static void describe(Describe<LaserPoint>& point);
    };

    Asset<Template> laser;
    float wait = 2;              // seconds between two lasers
    Ref<Object> goTo;            // lasers travel along its forward axis, until they have passed it
    Vector3 rotationLaser{0};    // angles of lasers without a target
    List<LaserPoint> laserPoints;

    void Activate(const Ref<Pawn>& user);
    void ChangeItemState(int state);
    void CreateLaer(int16_t point, int16_t lookTarget);    // on all clients

protected:
    void created() override { setEnabled(false); }
    void update() override;

private:
    float nextLaser_ = 0;
    Allowance lasers_{1, 6};
};

// Carries a laser through its room.
class MoveToScript : public Component {
    COMPONENT(MoveToScript, Component)

public:
    float speed = 3;    // metres a second
    Ref<Object> target;

protected:
    void update() override;
};

}
