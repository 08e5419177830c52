#pragma once

#include "engine/physics/RigidBody.h"

namespace tess {

// Lets a figure fall: while it is on, the bodies of the bones below give the pose instead of the animation, and afterwards
// the figure finds back into it.
class Ragdoll : public Component {
    COMPONENT(Ragdoll, Component)

public:
    float blendTime = 0.5f;    // seconds of the way back

    bool ragdolled() const { return ragdolled_; }
    void setRagdolled(bool on);

protected:
    void update() override;
    void posed() override;

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    struct Bone {
        Ref<RigidBody> body;
        Pose standing, lying;    // when it fell and when it began to get up, in its parent
    };
    bool isGettingUp() const { return !ragdolled_ && !bones_.empty(); }
    std::vector<Bone> bones_;
    bool ragdolled_ = false;
    float blendEnd_ = 0;
};

}
