#pragma once

#include "engine/scene/Component.h"

namespace tess {

class PlayerScript;

// An avatar's part of a ride: empty hands and the vehicle's camera while it sits, and a place to stand afterwards.
class Rider : public Component {
    COMPONENT(Rider, Component)

public:
    void sitDown();
    void ExitTransport(Vector3 exit);    // from where it sits, in its own frame
    bool isInOldLife() const;            // it has died or begun anew since it sat down
    bool hasJustMoved() const;           // into a seat or out of it, in this frame: one press doesn't do both

protected:
    void created() override;

private:
    std::optional<Vector3> placeToStand(Vector3 exit) const;

    Ref<PlayerScript> avatar_;
    float satDownAt_ = 0, stoodUpAt_ = -1;
    float bornAt_ = 0;    // when the life began in which it sat down
};

}
