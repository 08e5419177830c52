#pragma once

#include "engine/scene/Component.h"

namespace tess {

class HidePlace;
class PlayerScript;

// Takes an avatar into hiding places and out of them again. A hidden avatar can't be seen, and a blow drives it out.
class Hiding : public Component {
    COMPONENT(Hiding, Component)

public:
    void Hide(HidePlace& place);
    void ExitPlace();

protected:
    void created() override;
    void update() override;

private:
    void _Hide(int place, const CallInfo& info);
    void enter(HidePlace& place);
    void leave();
    bool isSecond() const;
    Ref<HidePlace> forgetPlace();

    Ref<PlayerScript> avatar_;
    Ref<HidePlace> hidePlaceScript;    // on the client that runs the avatar
    int health_ = 0;                   // the avatar's health a frame ago
    float hiddenAt_ = 0;               // game time, so that one press doesn't lead in and out
};

}
