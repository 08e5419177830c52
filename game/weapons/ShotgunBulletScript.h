#pragma once

#include "engine/base/List.h"
#include "game/weapons/BulletScript.h"

namespace tess {

// Several pellets that share the damage of a shot.
class ShotgunBulletScript : public BulletScript {
    COMPONENT(ShotgunBulletScript, BulletScript)

public:
    int rounds = 8;
    List<Ref<Object>> traces;    // one for each pellet; without them all share one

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
