#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"

namespace tess {

// Hides the screen while something loads. It shows the state, a tip, and an animation or the progress of a download.
class LoadingMenu : public Component {
    COMPONENT(LoadingMenu, Component)

public:
    Ref<ProgressBar> loadingProgress;    // shown while something is fetched
    Ref<Image> loadingAnim;              // shown otherwise: a pattern that runs through it
    Ref<Label> advice, loadingLabel;
    Ref<Object> warning;    // a download has stalled

    void showState(const std::string& text);
    void onRestartClick();

protected:
    void enabled() override;
    void disabled() override;
    void created() override;
    void start() override;
    void update() override;

private:
    void scroll();
    float startedAt_ = 0;
};

}
