#pragma once

#include "engine/base/Value.h"
#include "engine/scene/Component.h"
#include "engine/ui/SpriteAtlas.h"

namespace tess {

// Leads from the start of the program to its first scene: device settings, sign-in by the platform, and login. Then comes
// the menu, or the tutorial on a device that hasn't run it.
class LoadParamsScript : public Component {
    COMPONENT(LoadParamsScript, Component)

public:
    void LoadDataFromNetwork();               // called when the platform has signed the player in
    void ParamsLoaded(const Bytes& reply);    // receives the login reply

protected:
    void created() override;
    void start() override;

private:
    void LoadFirstScene();
    void startTutorial();
    void letChooseCharacter();

    Asset<SpriteAtlas> things_;    // kept because the menu shows them in its first frame
};

}
