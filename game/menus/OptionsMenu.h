#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/platform/records.h"
#include "game/ui/LRButton.h"

namespace tess {

// The settings of the device. They are applied and saved when the player leaves the page.
class OptionsMenu : public Component {
    COMPONENT(OptionsMenu, Component)

public:
    // Objects that are shown on some platforms only.
    struct PlatformSpecific {
        List<platformType> pt;
        List<Ref<Object>> objects;
        static void describe(Describe<PlatformSpecific>& specific);
    };

    Ref<Slider> sounds, music, mouse;
    Ref<Toggle> screen, hideChat, autoaim, lefthanded, fullScreen;
    Ref<LRButton> quality, resolution;
    Ref<Label> snURL;
    List<Ref<Toggle>> filters;    // filters[i] shows tabs[i]
    List<Ref<Object>> tabs;
    List<PlatformSpecific> specific;

    void onVolumeChange();
    void onMusicChange();
    void onFullScreen();
    void onFilterChange();
    void onSetupControls();
    void onLogout();
    void onAppGroup();
    void onSNGroup();

protected:
    void created() override;
    void start() override;
    void enabled() override;
    void update() override;
    void disabled() override;

private:
    void apply();
    void showPage(const Ref<Toggle>& filter);
};

}
