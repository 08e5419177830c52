#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Makes and removes the poison that cards put around an avatar or leave where it has died, on all clients.
class ZoneCarrier : public Component {
    COMPONENT(ZoneCarrier, Component)

public:
    // `index` counts in SkillInstantiate of the gameplay pack. `delay` is between two doses. The last argument isn't used.
    void InstantiateAttachedDangerZone(int16_t index, float delay, bool slowMo, bool attached);
    void DestroyAttachedDangerZone(bool attached);

private:
    void _InstantiateAttachedDangerZone(int16_t index, int16_t delay, bool slowMo, bool attached, const CallInfo& info);
    void _DestroyAttachedDangerZone(bool attached, const CallInfo& info);
};

}
