#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"

namespace tess {

// Covers the screen while something loads. It shows the state, a tip, and an animation or the progress of a download.
class LoadingMenu : public Component {
    COMPONENT(LoadingMenu, Component)

public:
    Ref<ProgressBar> loadingProgress;    // shown during downloads
    Ref<Image> loadingAnim;              // a moving pattern, shown otherwise
    Ref<Label> advice, loadingLabel;
    Ref<Object> warning;    // shown when a download has stalled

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
