#pragma once

#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"

namespace tess {

// Beside a NetworkView and a RigidBody: everybody sees the body fly as its own client simulates it. The copies are simulated as
// well, so they fall and bounce between two records.
class NetworkBody : public Component, public Streamed {
    COMPONENT(NetworkBody, Component)

public:
    void stream(ViewStream& stream, const CallInfo& info) override;
    Vector3 told() const { return told_; }    // of a copy: the place in the last record

protected:
    void created() override { place_ = told_ = transform().position(); }
    void update() override;

private:
    Vector3 told_{0};
    Vector3 place_{0}, velocity_{0};    // of the body on its own client, in the last frame
};

}
