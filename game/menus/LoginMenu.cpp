#include "game/menus/LoginMenu.h"

#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/PlatformMobile.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void LoginMenu::describe(Describe<LoginMenu>& menu) {
    menu.field("failed", &LoginMenu::failed)
        .field("vk", &LoginMenu::vk)
        .field("google", &LoginMenu::google)
        .method("onLoginVkClick", &LoginMenu::onLoginVkClick)
        .method("onLoginGoogleClick", &LoginMenu::onLoginGoogleClick)
        .method("onLoginGuestClick", &LoginMenu::onLoginGuestClick);
}

void LoginMenu::enabled() {
    const Ref<PlatformMobile> platform = Tess::SN.as<PlatformMobile>();
    if (!platform) return;
    if (vk) vk->setActive(platform->vk->isThere());
    if (google) google->setActive(platform->google->isThere());
}

void LoginMenu::onLoginVkClick() { begin(&PlatformMobile::InitAsVK); }
void LoginMenu::onLoginGoogleClick() { begin(&PlatformMobile::InitAsGoogle); }
void LoginMenu::onLoginGuestClick() { begin(&PlatformMobile::InitAsGuest); }

void LoginMenu::begin(Way way) {
    Ref<PlatformMobile> platform = Tess::SN.as<PlatformMobile>();
    Tess::OH->BeginLoading(Localize::ui_loading_profile);
    object().setActive(false);
    if (failed) failed->setActive(true);
    (*platform.*way)(platform->loader, "LoadDataFromNetwork");
}

}
