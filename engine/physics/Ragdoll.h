#pragma once

#include "engine/physics/RigidBody.h"

namespace tess {

// Gives each bone of the figure beside it a box to be hit and a kinematic body, joined to that of the bone above, where the
// template has none. While it is ragdolled, forces move the bodies, and they give the pose instead of the animation.
class Ragdoll : public Component {
    COMPONENT(Ragdoll, Component)

public:
    float blendTime = 0.5f;    // seconds of the way back

    bool ragdolled() const { return ragdolled_; }
    void setRagdolled(bool on);

protected:
    void created() override;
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
