#pragma once

#include "engine/net/CallInfo.h"
#include "engine/scene/Component.h"

namespace tess {

class ArmedPawn;

// An item that lies about and is used by the first one who walks over it.
class NetItem : public Component {
    COMPONENT(NetItem, Component)

public:
    bool touched = false;
    void OnTouch(const Ref<ArmedPawn>& avatar);

protected:
    void triggerStayed(Collider& other) override;

private:
    void _Touch(const CallInfo& info);
};

}
