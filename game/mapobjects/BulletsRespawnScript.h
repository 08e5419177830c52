#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"

namespace tess {

// A place where supplies appear, and again some time after somebody has taken them. The modes with zombies have such places.
class BulletsRespawnScript : public Component {
    COMPONENT(BulletsRespawnScript, Component)

public:
    float prerespawnDelay = 10, respawnPeriod = 45;    // seconds until the first ones, and until the next
    List<Asset<Template>> respawnGO;                   // networked pickups, of which one is chosen by lot
    List<float> respawnRandomWeight;                   // chance of each template, relative to the others

protected:
    void start() override;

private:
    void check();
    bool isTaken() const;
    const Template& choose() const;
    float dueAt_ = 0;
};

}
