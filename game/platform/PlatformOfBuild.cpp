#include "game/core/TessApp.h"
#include "game/platform/PlatformMobile.h"
#include "game/platform/PlatformWeb.h"

namespace tess {

// Gives its object the platform that the program was built for.
class PlatformOfBuild : public Component {
    COMPONENT(PlatformOfBuild, Component)

protected:
    void created() override {
        if (TessApp::isWebPlayer())
            object().add<PlatformWeb>();
        else
            object().add<PlatformMobile>();
    }
};
void PlatformOfBuild::describe(Describe<PlatformOfBuild>&) {}

}
