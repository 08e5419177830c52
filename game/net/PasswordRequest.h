#pragma once

#include "engine/scene/Component.h"

namespace tess {

struct RoomsInfo;

// What a scene offers to ask the player for the password of a room that he wants to join.
class PasswordRequest : public Component {
    COMPONENT(PasswordRequest, Component)

public:
    virtual void ask(const RoomsInfo& /*room*/) {}
};

}
