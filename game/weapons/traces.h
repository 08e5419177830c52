#pragma once

#include "engine/scene/Component.h"

namespace tess {

class LineRenderer;

// What is seen of a shot: a streak that runs from the muzzle to where it ends.
class BulletTraceScript : public Component {
    COMPONENT(BulletTraceScript, Component)

public:
    float traceLength = 3;
    float speed = 200;    // metres a second

    void SetBulletTrace(Vector3 end);
    void Hide();

protected:
    void created() override;
    void update() override;

private:
    Ref<LineRenderer> _lr;
    Vector3 from_{0}, _velPos{0};
    float _dist = 0, startTime = 0;
};

// A beam that shows its whole way at once. It is part of a projectile, which goes back to the pool and needs it again;
// one that hangs on nothing goes at once.
class LaserTraceScript : public Component {
    COMPONENT(LaserTraceScript, Component)

public:
    float lifeTime = 0.5f;
    void SetBulletTrace(Vector3 end);
    void Hide();

protected:
    void created() override { Hide(); }
    void update() override;
};

}
