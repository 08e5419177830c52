#pragma once

#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"

namespace tess {

// Beside a NetworkView: everybody sees the object where its own client has it. The copies glide there.
class NetworkPose : public Component, public Streamed {
    COMPONENT(NetworkPose, Component)

public:
    float rate = 10;    // how quickly a copy makes up for what it is behind, a second

    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void created() override;
    void update() override;

private:
    Vector3 place_{0};
    Quaternion turn_ = noRotation;
};

}
