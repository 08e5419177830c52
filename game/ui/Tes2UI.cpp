/*
 * Holds the static access to a scene's interface: finding objects and dialogs, converting screen
 * positions, tracking the open menu and showing the loading overlay. `instance` belongs to the
 * scene, while the current menu and the loading text are static and outlive it. Menus report
 * themselves through Tes2MenuBase when they are enabled or disabled, which calls back into
 * setCurrentMenu() and CloseMenu().
 */
#include "game/ui/Tes2UI.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/ui/events.h"
#include "engine/ui/screen.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/ui/HUDTouchBase.h"
#include "game/ui/MessageBox.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

void Tes2MenuBase::describe(Describe<Tes2MenuBase>&) {}

void Tes2UI::describe(Describe<Tes2UI>& root) { root.field("loading", &Tes2UI::loading); }

void Tes2UI::created() {
    instance = *this;
    // The current menu may still be that of the scene before. The holder is told before the
    // reference is cleared, since the test needs it.
    if (currentMenu_ && Tess::OH) Tess::OH->setIsMenu(false);
    currentMenu_ = {};
    if (!loading) {
        if (auto overlay = findAsset<Template>("Loading")) loading = copy(overlay, object()).get<LoadingMenu>();
    }
    if (auto notice = findAsset<Template>("LineNotice")) copy(notice, object());
}

void Tes2UI::destroyed() { Tess::release(instance, *this); }

void Tes2UI::sceneLoaded() {
    if (loading) loading->object().setActive(Tess::OH && Tess::OH->isLoading());
}

Ref<Object> Tes2UI::FindObject(std::string_view name) { return instance ? instance->object().find(name) : nullptr; }

Ref<Object> Tes2UI::FindDialogObject(std::string_view name) {
    // The root comes first, so its dialog wins over one of the same name in the menu. Objects
    // without a ModalChild are passed over.
    for (const Ref<Object>& found : {FindObject(name), Tes2Menu::FindObject(name)}) {
        if (found && found->get<ModalChild>()) return found;
    }
    logError("there is no dialog " + std::string(name) + " in this scene");
    return {};
}

void Tes2UI::FindAndOpenDialog(std::string_view name) {
    if (Ref<ModalChild> dialog = FindDialog<ModalChild>(name)) dialog->open();
}

void Tes2UI::MessageBox(const std::string& text, std::function<void()> answered) {
    // Without such a dialog, `answered` is not called.
    if (Ref<tess::MessageBox> box = FindAndOpenDialog<tess::MessageBox>("dialog_message"))
        box->ask(text, std::move(answered));
}

int Tes2UI::activeWidth() { return roundedToInt(unitsOf(screenPixels()).x); }
int Tes2UI::activeHeight() { return roundedToInt(unitsOf(screenPixels()).y); }

// On a screen 1920 pixels and 1280 units wide, 300 pixels are 200 units.
Vector2 Tes2UI::FromScreenSize(Vector2 pixels) { return pixels / screenPixels() * unitsOf(screenPixels()); }
Vector2 Tes2UI::ScreenPoint(Vector2 pixels) { return FromScreenSize(pixels - glm::floor(screenPixels() / 2.0f)); }
Vector2 Tes2UI::FromScreenPoint(Vector2 pixels) { return ScreenPoint(pixels) * Vector2(1, -1); }

bool Tes2UI::HitTest(Name zone, Vector2 fromTop) {
    // The lookup counts y from the bottom, but `fromTop` counts from the top.
    Ref<Object> under = ui::objectAt({fromTop.x, screenPixels().y - fromTop.y});
    Ref<HUDTouchBase> touch = under ? under->getInParents<HUDTouchBase>() : nullptr;
    // A control with an empty zone counts for every zone.
    return touch && touch->isLive() && (touch->zone.empty() || touch->zone == zone);
}

void Tes2UI::setCurrentMenu(const Ref<Object>& menu) {
    if (!Tess::OH || !menu) return;
    Tess::OH->setIsMenu(true);
    // Activating the menu below calls this method again through enabled(), and that call ends
    // here.
    if (menu == currentMenu_) return;
    // The new menu is stored before the old one is switched off. The old one's disabled() calls
    // CloseMenu(), which then finds another menu current and leaves it.
    Ref<Object> before = std::exchange(currentMenu_, menu);
    if (before) before->setActive(false);
    menu->setActive(true);
}

void Tes2UI::CloseMenu(const Object& menu) {
    if (currentMenu_ == menu) currentMenu_ = {};
    if (Tess::OH) Tess::OH->setIsMenu(bool(currentMenu_));
}

std::string Tes2UI::LoadingState() { return loadingState_.empty() ? Localize::ui_loading : loadingState_; }

void Tes2UI::BeginLoading(const std::string& state) {
    if (!instance || !instance->loading) return;
    // The text outlasts EndLoading(), so "!" can show it again later.
    if (state != "!") loadingState_ = state;
    instance->loading->object().setActive(true);
    instance->loading->showState(LoadingState());
}

void Tes2UI::WarnOfSlowLoading() {
    if (instance && instance->loading && instance->loading->warning) instance->loading->warning->setActive(true);
}

void Tes2UI::EndLoading() {
    if (instance && instance->loading) instance->loading->object().setActive(false);
}

}
