#include "game/menus/OptionsMenu.h"

#include "engine/audio/AudioDevice.h"
#include "engine/base/Settings.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/drawing.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

// A toggle, the value that it sets, and the setting in which that value is saved.
struct Switch {
    Ref<Toggle> OptionsMenu::* toggle;
    bool ClientRoot::* value;
    const char* key;    // empty: not saved
};
constexpr Switch switches[] = {{&OptionsMenu::screen, &ClientRoot::emptyScreen, nullptr},
                               {&OptionsMenu::hideChat, &ClientRoot::hideChat, "hideChat"},
                               {&OptionsMenu::autoaim, &ClientRoot::autofire, "autoaim"},
                               {&OptionsMenu::lefthanded, &ClientRoot::lefthanded, "lefthanded"}};

}

void OptionsMenu::PlatformSpecific::describe(Describe<PlatformSpecific>& specific) {
    specific.field("pt", &PlatformSpecific::pt).field("objects", &PlatformSpecific::objects);
}

void OptionsMenu::describe(Describe<OptionsMenu>& options) {
    options.field("sounds", &OptionsMenu::sounds)
        .field("music", &OptionsMenu::music)
        .field("mouse", &OptionsMenu::mouse)
        .field("screen", &OptionsMenu::screen)
        .field("hideChat", &OptionsMenu::hideChat)
        .field("autoaim", &OptionsMenu::autoaim)
        .field("lefthanded", &OptionsMenu::lefthanded)
        .field("fullScreen", &OptionsMenu::fullScreen)
        .field("quality", &OptionsMenu::quality)
        .field("resolution", &OptionsMenu::resolution)
        .field("snURL", &OptionsMenu::snURL)
        .field("specific", &OptionsMenu::specific)
        .field("filters", &OptionsMenu::filters)
        .field("tabs", &OptionsMenu::tabs)
        .method("onVolumeChange", &OptionsMenu::onVolumeChange)
        .method("onMusicChange", &OptionsMenu::onMusicChange)
        .method("onFullScreen", &OptionsMenu::onFullScreen)
        .method("onFilterChange", &OptionsMenu::onFilterChange)
        .method("onSetupControls", &OptionsMenu::onSetupControls)
        .method("onLogout", &OptionsMenu::onLogout)
        .method("onAppGroup", &OptionsMenu::onAppGroup)
        .method("onSNGroup", &OptionsMenu::onSNGroup);
}

void OptionsMenu::created() {
    for (const Ref<Toggle>& filter : filters) {
        filter->onChange.addOnce({*this, "onFilterChange"});
        if (filter->startsOn()) showPage(filter);
    }
}

void OptionsMenu::start() {
    for (const PlatformSpecific& one : specific) {
        for (const Ref<Object>& object : one.objects)
            object->setActive(one.pt.contains(Tess::SN->platform()) &&
                              Tess::SN->canInviteFriends());    // guests have no network
    }
    if (Ref<Object> signOut = object().findBelow("signOut")) signOut->setActive(Tess::SN->isMobile());
    if (TessApp::isWebPlayer()) {    // a web page can't change its window's size
        for (const char* row : {"size", "aboutSize"}) object().findBelow(row)->setActive(false);
    }
    snURL->setText(Tess::SN->GetLocale("ui_sn_url"));
}

void OptionsMenu::enabled() {
    const GameParamsScript& profile = *Tess::GPS;
    List<std::string> levels = Localize::graphStrs;
    levels.resize(qualityLevels);
    quality->setStates(levels);
    quality->setIndex(qualityLevel());
    List<std::string> sizes;
    for (Resolution size : tess::screen().resolutions())
        sizes.push_back(std::to_string(size.width) + "x" + std::to_string(size.height));
    resolution->setStates(sizes);
    resolution->setIndex(settings().getInt("screen", static_cast<int>(sizes.size()) - 1));
    for (const Switch& one : switches) (this->*one.toggle)->setValue(*Tess::OH.*one.value);
    sounds->setValue(settings().getFloat("soundVol", AudioDevice::current().volume()));
    music->setValue(settings().getFloat("musicVol", Tess::MM->maxVolume));
    const float sensitivity = settings().getFloat("mouseSens", profile.mouseSens);
    mouse->setValue((sensitivity - profile.mouseSensMin) / (profile.mouseSensMax - profile.mouseSensMin));
}

// The system and the browser have keys of their own that leave the full screen.
void OptionsMenu::update() { fullScreen->setValue(Tess::OH->fullScreen()); }

void OptionsMenu::disabled() {
    if (Tess::OH && Tess::GPS) apply();
}

void OptionsMenu::apply() {
    GameParamsScript& profile = *Tess::GPS;
    if (quality->index() != qualityLevel()) {
        setQualityLevel(quality->index());
        settings().set("s_fps", qualityLevel());
    }
    for (const Switch& one : switches) {
        bool on = (this->*one.toggle)->value();
        *Tess::OH.*one.value = on;
        if (one.key) settings().set(one.key, on ? 1 : 0);
    }
    profile.mouseSens = mouse->value() * (profile.mouseSensMax - profile.mouseSensMin) + profile.mouseSensMin;
    settings().set("mouseSens", profile.mouseSens);
    settings().set("soundVol", sounds->value());
    settings().set("musicVol", music->value());
    settings().set("screen", resolution->index());
    settings().save();
    if (Tess::OH->fullScreen()) Tess::OH->setFullScreen(true);    // the full screen gets its new size when it starts again
    Tess::SendSceneMessage("ApplyConfig");
}

void OptionsMenu::onVolumeChange() { AudioDevice::current().setVolume(sounds->value()); }
void OptionsMenu::onMusicChange() { Tess::MM->maxVolume = music->value(); }
void OptionsMenu::onFullScreen() {
    if (fullScreen->value() != Tess::OH->fullScreen()) Tess::OH->setFullScreen(fullScreen->value());
}
void OptionsMenu::onSetupControls() { Tes2Menu::instance()->OpenTab("controls_menu"); }
void OptionsMenu::onLogout() { Tess::SN->Logout(); }
void OptionsMenu::onAppGroup() { Tess::SN->openURL("ui_public_url"); }
void OptionsMenu::onSNGroup() { Tess::SN->openURL("ui_sn_url"); }

void OptionsMenu::onFilterChange() {
    if (Toggle::current && Toggle::current->value()) showPage(Toggle::current);
}

void OptionsMenu::showPage(const Ref<Toggle>& filter) {
    for (size_t i = 0; i < std::min(tabs.size(), filters.size()); ++i) tabs[i]->setActive(filters[i] == filter);
}

}
