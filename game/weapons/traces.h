#pragma once

#include "engine/scene/Component.h"

namespace tess {

class LineRenderer;

// The streak of a shot, which runs from the muzzle to the end of the shot.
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

// A beam that shows its whole way at once. A beam below a projectile goes back to the pool with it; a beam of its own is
// removed at once.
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
