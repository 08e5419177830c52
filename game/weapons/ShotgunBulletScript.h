#pragma once

#include "engine/base/List.h"
#include "game/weapons/BulletScript.h"

namespace tess {

// A shot of several pellets that share its damage.
class ShotgunBulletScript : public BulletScript {
    COMPONENT(ShotgunBulletScript, BulletScript)

public:
    int rounds = 8;
    List<Ref<Object>> traces;    // one for each pellet; none: all pellets share one streak

protected:
    void start() override;
    void ForceBackRigidbodies() override;

private:
    struct Pellet {
        Vector3 point, direction;
    };
    std::vector<Pellet> arrived_;
};

}
