#pragma once

#include "engine/scene/Component.h"

namespace tess {

struct RoomsInfo;

// Asks the player for the password of a room. A scene has a component derived from this one.
class PasswordRequest : public Component {
    COMPONENT(PasswordRequest, Component)

public:
    virtual void ask(const RoomsInfo& /*room*/) {}
};

}
