#pragma once

#include "engine/scene/Component.h"

namespace tess {

// An escape hatch. Once it is open, people who are in it have escaped.
class LukeExit : public Component {
    COMPONENT(LukeExit, Component)

public:
    enum State { closed, open };

    Ref<Object> cap;     // its lid
    Ref<Object> glow;    // a light that marks the open hatch
    int state = closed;
    void ChangeItemState(int state);

protected:
    void created() override;
    void triggerStayed(Collider& other) override;

private:
    float createdAt_ = 0;
};

}
