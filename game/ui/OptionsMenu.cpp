/*
 * Fills the controls of the options page from the settings and the running game when the page is
 * enabled, and writes them back when it is disabled. The toggles go through one table that ties
 * each to a field of ObjectsHolderScript, so load() and apply() treat them alike. The handlers for
 * sound and music change the volume at once, while storing the values waits for apply().
 */
#include "game/ui/OptionsMenu.h"

#include "engine/audio/AudioDevice.h"
#include "engine/base/Settings.h"
#include "engine/graphics/drawing.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"

namespace tess {

namespace {

// The toggles that are kept, with their keys and what they set.
struct Switch {
    Ref<Toggle> OptionsMenu::*toggle;
    bool ObjectsHolderScript::*value;
    const char* key;    // none: only for this run
};
// load() reads the holder's fields and not the settings, so this page only writes the keys.
constexpr Switch switches[] = {{&OptionsMenu::screen, &ObjectsHolderScript::emptyScreen, nullptr},
                               {&OptionsMenu::hideChat, &ObjectsHolderScript::hideChat, "hideChat"},
                               {&OptionsMenu::autoaim, &ObjectsHolderScript::autofire, "autoaim"},
                               {&OptionsMenu::lefthanded, &ObjectsHolderScript::lefthanded, "lefthanded"}};

}

void OptionsMenu::describe(Describe<OptionsMenu>& options) {
    options.field("sounds", &OptionsMenu::sounds)
        .field("music", &OptionsMenu::music)
        .field("mouse", &OptionsMenu::mouse)
        .field("screen", &OptionsMenu::screen)
        .field("hideChat", &OptionsMenu::hideChat)
        .field("autoaim", &OptionsMenu::autoaim)
        .field("lefthanded", &OptionsMenu::lefthanded)
        .field("quality", &OptionsMenu::quality)
        .field("filters", &OptionsMenu::filters)
        .field("tabs", &OptionsMenu::tabs)
        .method("onVolumeChange", &OptionsMenu::onVolumeChange)
        .method("onMusicChange", &OptionsMenu::onMusicChange)
        .method("onFilterChange", &OptionsMenu::onFilterChange)
        .method("onLogout", &OptionsMenu::onLogout);
}

void OptionsMenu::enabled() { load(); }

void OptionsMenu::load() {
    const GameParamsScript& profile = *Tess::GPS;
    sounds->setValue(settings().getFloat("soundVol", AudioDevice::current().volume()));
    music->setValue(settings().getFloat("musicVol", Tess::MM->maxVolume));
    float sensitivity = settings().getFloat("mouseSens", profile.mouseSens);
    // Maps the sensitivity to a slider value from 0 to 1, and apply() maps it back. With limits 1
    // and 5, a sensitivity of 2 gives 0.25, and 0.25 * 4 + 1 is 2 again. The limits must differ,
    // since their difference is the divisor.
    mouse->setValue((sensitivity - profile.mouseSensMin) / (profile.mouseSensMax - profile.mouseSensMin));
    for (const Switch& one : switches) (this->*one.toggle)->setValue(*Tess::OH.*one.value);
    for (size_t i = 0; i < quality.size(); ++i) quality[i]->setValue(static_cast<int>(i) == qualityLevel());
    isLoaded_ = true;
}

void OptionsMenu::disabled() {
    // Before load() has run the controls do not hold the player's values, and storing them would
    // overwrite his settings. apply() dereferences both globals.
    if (isLoaded_ && Tess::OH && Tess::GPS) apply();
}

void OptionsMenu::apply() {
    GameParamsScript& profile = *Tess::GPS;
    // If no toggle is on, the quality level stays as it was.
    for (size_t i = 0; i < quality.size(); ++i) {
        if (quality[i]->value()) setQualityLevel(static_cast<int>(i));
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
    settings().save();
    // Sent last, so that receivers find the new values already set and saved.
    Tess::SendSceneMessage("ApplyConfig");
}

void OptionsMenu::onVolumeChange() { AudioDevice::current().setVolume(sounds->value()); }
void OptionsMenu::onMusicChange() { Tess::MM->maxVolume = music->value(); }
void OptionsMenu::onLogout() { Tess::SN->Logout(); }

void OptionsMenu::onFilterChange() {
    // A toggle that is off picks no tab, so the tabs then stay as they are.
    if (!Toggle::current || !Toggle::current->value()) return;
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->setActive(filters[i] == Toggle::current);
}

}
