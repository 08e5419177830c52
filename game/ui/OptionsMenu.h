#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace tess {

// Settings of the device. They take effect, and are kept, when the page is left.
class OptionsMenu : public Component {
    COMPONENT(OptionsMenu, Component)

public:
    Ref<Slider> sounds, music, mouse;
    Ref<Toggle> screen, hideChat, autoaim, lefthanded;
    List<Ref<Toggle>> quality;    // one for each level
    List<Ref<Toggle>> filters;    // filters[i] shows tabs[i]
    List<Ref<Object>> tabs;

    void onVolumeChange();
    void onMusicChange();
    void onFilterChange();
    void onLogout();

protected:
    void enabled() override;
    void disabled() override;

private:
    void load();
    void apply();
    bool isLoaded_ = false;
};

}
