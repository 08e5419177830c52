#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The poison that cards put around an avatar, or leave where it has died. All players have a copy of it.
class ZoneCarrier : public Component {
    COMPONENT(ZoneCarrier, Component)

public:
    // `index` in the list of the gameplay pack, `delay` between two doses. The last value is free.
    void InstantiateAttachedDangerZone(int16_t index, float delay, bool slowMo, bool attached);
    void DestroyAttachedDangerZone(bool attached);

private:
    void _InstantiateAttachedDangerZone(int16_t index, int16_t delay, bool slowMo, bool attached, const CallInfo& info);
    void _DestroyAttachedDangerZone(bool attached, const CallInfo& info);
};

}
