#pragma once

#include "engine/animation/Animator.h"
#include "engine/graphics/Mesh.h"

namespace tess::samples {

// Walks from point to point and round again, with something in the right hand. Without points it stands guard.
class Patrol : public Component {
    COMPONENT(Patrol, Component)

public:
    List<Vector3> way;
    float speed = 2.2f;    // metres a second
    Asset<Mesh> carries;

protected:
    void start() override;
    void update() override;

private:
    Ref<Animator> animator_;
    size_t next_ = 0;
};

}
