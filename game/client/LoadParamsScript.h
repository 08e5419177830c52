#pragma once

#include "engine/base/Value.h"
#include "engine/scene/Component.h"
#include "engine/ui/SpriteAtlas.h"

namespace tess {

// Leads from the start of the program to its first scene: device settings, sign-in by the platform, login, and then the
// menu, or the tutorial on a device that has not run it.
class LoadParamsScript : public Component {
    COMPONENT(LoadParamsScript, Component)

public:
    void LoadDataFromNetwork();               // the platform has signed the player in
    void ParamsLoaded(const Bytes& reply);    // the login reply

protected:
    void created() override;
    void start() override;

private:
    void LoadFirstScene();
    void startTutorial();

    Asset<SpriteAtlas> things_;    // the menu shows them in its first frame
};

}
