#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Object.h"

namespace tess {

class ClipPlayer;
class Renderer;

// The hands that a player sees while he holds a thing that is no weapon.
class FPSHands : public Component {
    COMPONENT(FPSHands, Component)

public:
    Asset<AnimationClip> animThrow;
    Ref<Object> rightGand;    // holds the thing

    void Throw();
    void DressSkin(int playerSkin, int team);    // once

protected:
    void start() override;

private:
    bool dress(const char* part, int skin, int team);

    Ref<ClipPlayer> _anim;
    Ref<Renderer> _smr;    // the last part that was dressed
};

}
