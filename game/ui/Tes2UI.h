#pragma once

#include "engine/ui/UiRoot.h"
#include "game/ui/LoadingMenu.h"

namespace tess {

// The root of a scene's interface. Each scene has one of its own; what is loading goes on from one to the next.
class Tes2UI : public Component {
    COMPONENT(Tes2UI, Component)

public:
    static inline Ref<Tes2UI> instance;
    Ref<LoadingMenu> loading;    // made from the template "Loading" where the scene gives none

    // An empty state is the usual text, "!" the one that was shown last.
    static void BeginLoading(const std::string& state = "");
    static void EndLoading();
    static std::string LoadingState();

protected:
    void created() override;
    void sceneLoaded() override;
    void destroyed() override;

private:
    static inline std::string loadingState_;
};

}
