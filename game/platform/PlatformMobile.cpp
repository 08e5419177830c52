#include "game/platform/PlatformMobile.h"

#include "engine/app/App.h"
#include "engine/app/device.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/digest.h"
#include "engine/base/format.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/World.h"
#include "game/core/LoadParamsScript.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/platform/LoginMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"

namespace tess {

void PlatformMobile::describe(Describe<PlatformMobile>& platform) {
    platform.field("playStoreUrlAndroid", &PlatformMobile::playStoreUrlAndroid)
        .field("assetPath", &PlatformMobile::assetPath);
}

std::string PlatformMobile::localeFor(std::string_view language) {
    if (language == "be" || language == "ru" || language == "uk") return "ru_RU";
    if (language == "fr") return "fr_FR";
    if (language == "pt") return "pt_PT";
    return "en_US";
}

void PlatformMobile::created() {
    IPlatform::created();
    allowOrientation(Orientation::landscape);
    locale = localeFor(systemLanguage());
    vk_ = std::make_unique<AbsentService>();
    google_ = std::make_unique<AbsentService>();
}

void PlatformMobile::start() { startRoutine(begin()); }

Routine PlatformMobile::begin() {
    Tess::GPS->SetLocale(locale);
    co_await nextFrame();
    std::string kind = settings().getText(signInKey, "gpg");
    co_await nextFrame();
    Ref<LoadParamsScript> loader = world().first<LoadParamsScript>();
    if (!loader) co_return;
    if (kind == "vk")
        InitAsVK(loader->owner(), "LoadDataFromNetwork");
    else if (kind == "gpg" || kind == "ios")
        InitAsGoogle(loader->owner(), "LoadDataFromNetwork");
    else if (kind == "mob")
        InitAsGuest(loader->owner(), "LoadDataFromNetwork");
    else
        showLoginMenu();
}

void PlatformMobile::InitAsVK(const Ref<Object>& target, Name message) {
    sn = snType::vk;
    Init(target, message);
}
void PlatformMobile::InitAsGoogle(const Ref<Object>& target, Name message) {
    sn = snType::gpg;
    Init(target, message);
}
void PlatformMobile::InitAsGuest(const Ref<Object>& target, Name message) {
    sn = snType::mobile;
    Init(target, message);
}

void PlatformMobile::Init(const Ref<Object>& target, Name message) {
    target_ = target;
    message_ = message;
    playerUID.clear();
    initPlatform();
    if (sn == snType::vk)
        signInBy(*vk_, "", "vk");
    else if (sn == snType::gpg)
        signInBy(*google_, "gpg@", "gpg");
    else
        signInAsGuest();
}

void PlatformMobile::initPlatform() {
    if (!Tess::SS) return;
    Tess::SS->phpServer = App::current().serverAddress() + "/";
    Tess::SS->bundles.assetPaths = assetPath;
    // Once for each device: less for one that has little memory for pictures.
    if (!settings().has("s_fps")) {
        if (graphicsMemory() < 1024) setQualityLevel(1);
        settings().set("s_fps", qualityLevel());
    }
}

void PlatformMobile::signInBy(SignInService& service, const std::string& prefix, const std::string& kind) {
    service.signIn([self = Ref<PlatformMobile>(this), prefix, kind](const ServiceIdentity* identity) {
        if (!self) return;
        if (!identity) {
            settings().set(signInKey, std::string());
            self->showLoginMenu();
            return;
        }
        self->playerUID = prefix + identity->uid;
        self->secret = identity->secret;
        settings().set(signInKey, kind);
        self->initDone();
    });
}

// A guest is known by an id that anybody may see, so he proves himself by a secret that is drawn with it.
void PlatformMobile::signInAsGuest() {
    sn = snType::mobile;
    playerUID = settings().getText("mob.uid");
    secret = settings().getText("mob.secret");
    if (playerUID.empty()) {
        playerUID = "mob@" + md5(deviceModel() + DateTime::localNow().text("MMddyyyyHHmm") +
                                 formatNumber(randomInt(1, 4096), "X4") + toHex(randomBytes(8)));
        secret = toHex(randomBytes(16));
        settings().set("mob.uid", playerUID);
        settings().set("mob.secret", secret);
    }
    settings().set(signInKey, std::string("mob"));
    settings().save();
    initDone();
}

void PlatformMobile::initDone() {
    if (target_) target_->send(message_);
}

void PlatformMobile::showLoginMenu() {
    Tess::OH->EndLoading();
    if (Ref<LoginMenu> menu = LoginMenu::find()) menu->object().setActive(true);
}

void PlatformMobile::Logout() { startRoutine(leave()); }

// Everything but the asset packs goes with the scene, and the next "Entry" makes it anew.
Routine PlatformMobile::leave() {
    settings().set(signInKey, std::string());
    co_await nextFrame();
    for (const Ref<Object>& kept : world().keptObjects()) {
        bool isPack = kept->name().starts_with("Assets") || kept->get<AssetBase>();
        if (!isPack) world().unkeep(*kept);
    }
    co_await nextFrame();
    world().load("Entry");
}

}
