#pragma once

#include "engine/graphics/TextMesh.h"
#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"

namespace tess::samples {

// A figure that one player moves and all see: W A S D walk and turn, Space jumps. Its place is streamed, the jump is a
// remote call, and the name over it is a property of its player.
class Guest : public Component, public Streamed {
    COMPONENT(Guest, Component)

public:
    float speed = 4;    // metres a second
    Ref<TextMesh> name;
    int jumps = 0;

    void Jump();
    void _Jump(const CallInfo& call);
    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void start() override;
    void update() override;

private:
    void walk();
    void follow();

    float pace_ = 0;
    Vector3 heardPosition_{0};
    Quaternion heardRotation_ = noRotation;
};

}
