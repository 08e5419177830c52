/*
 * Signs the player in on a device and passes social requests on to the network he signed in with.
 * The stored kind of sign-in leads begin to one of the InitAs methods, and these meet in Init,
 * which prepares the server and the quality and then asks a service or makes a guest. Success ends
 * in initDone, which sends the caller's message, and failure ends in the login menu. The member
 * net_ can be null, so the social methods test it before use.
 */
#include "game/platform/PlatformMobile.h"

#include "engine/app/App.h"
#include "engine/app/device.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Settings.h"
#include "engine/graphics/drawing.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/platform/MobileVK.h"
#include "game/platform/guest.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void PlatformMobile::describe(Describe<PlatformMobile>& platform) {
    platform.field("playStoreUrlAndroid", &PlatformMobile::playStoreUrlAndroid)
        .field("assetPath", &PlatformMobile::assetPath);
}

// Languages without a translation of their own fall back to English: "de" gives "en_US".
std::string PlatformMobile::localeFor(std::string_view language) {
    if (language == "be" || language == "ru" || language == "uk") return "ru_RU";
    if (language == "fr") return "fr_FR";
    if (language == "pt") return "pt_PT";
    return "en_US";
}

void PlatformMobile::created() {
    IPlatform::created();
    allowOrientation(Orientation::landscape);
    // Has to be set before begin hands the locale to the game parameters.
    locale = localeFor(systemLanguage());
}

void PlatformMobile::start() { startRoutine(begin()); }

Routine PlatformMobile::begin() {
    Tess::GPS->SetLocale(locale);
    co_await nextFrame();
    // A setting that was never written reads as "gpg", so a first run tries the system's service.
    // The empty text that a failed sign-in or a logout stores matches no branch below and leads to
    // the menu.
    std::string kind = settings().getText(signInKey, "gpg");
    co_await nextFrame();
    if (!loader) co_return;
    if (kind == "vk")
        InitAsVK(loader, "LoadDataFromNetwork");
    else if (kind == "gpg" || kind == "ios")
        InitAsPlatformSpecific(loader, "LoadDataFromNetwork");
    else if (kind == "mob")
        InitAsGuest(loader, "LoadDataFromNetwork");
    else
        showLoginMenu();
}

void PlatformMobile::InitAsVK(const Ref<Object>& target, Name message) {
    sn = snType::vk;
    // Must exist before Init, because a service that already knows the player makes take call
    // signedIn at once.
    net_ = std::make_unique<MobileVK>(*this, *vk);
    Init(target, message);
}
void PlatformMobile::InitAsPlatformSpecific(const Ref<Object>& target, Name message) {
    net_ = std::make_unique<MobileBase>(*this);
    InitAsGoogle(target, message);
}
// Leaves net_ untouched. After a failed sign-in it is null, and a direct call from then on works
// without a network object.
void PlatformMobile::InitAsGoogle(const Ref<Object>& target, Name message) {
    sn = snType::gpg;
    Init(target, message);
}
void PlatformMobile::InitAsGuest(const Ref<Object>& target, Name message) {
    sn = snType::mobile;
    Init(target, message);
}

void PlatformMobile::Init(const Ref<Object>& target, Name message) {
    // Kept for initDone, since the answer of a service may come much later than this call.
    target_ = target;
    message_ = message;
    // An id from an earlier attempt must not outlast a failed one.
    playerUID.clear();
    initPlatform();
    if (sn == snType::vk)
        signInBy(*vk, "", "vk");
    else if (sn == snType::gpg)
        signInBy(*google, "gpg@", "gpg");
    else
        signInAsGuest();
}

void PlatformMobile::initPlatform() {
    if (!Tess::SS) return;
    Tess::SS->phpServer = App::current().serverAddress() + "/";
    Tess::SS->bundles.assetPaths = assetPath;
    for (std::string& path : Tess::SS->bundles.assetPaths) {
        // The 9 is the length of "$platform". On an iPhone "a/$platform/b" becomes "a/ios/b", and
        // all other players, desktops included, get "android". Only the first occurrence in a path
        // is replaced.
        if (size_t at = path.find("$platform"); at != path.npos)
            path.replace(at, 9, playerKind() == PlayerKind::iphone ? "ios" : "android");
    }
    DetectQuality();
    Tess::SS->Configure();
}

// Runs once on each device. The player may change the quality in the options.
void PlatformMobile::DetectQuality() {
    // A stored level wins over the detection, which keeps the player's own choice.
    if (settings().has("s_fps")) return setQualityLevel(settings().getInt("s_fps", qualityLevel()));
    auto devices = findAsset<TextAsset>("fps");
    setQualityLevel(qualityFor(deviceModel(), graphicsMemory(), devices ? devices->text : "", qualityLevel()));
    // Stores the level that is in force after the call above, and so ends the detection for later
    // runs.
    settings().set("s_fps", qualityLevel());
}

// Little graphics memory decides before the list does. Otherwise the digit is read one character
// after the name: in "VirtualBox=0" the name starts at 0 and has 10 characters, so index 11 holds
// the "0". An empty or unlisted model, or a character that is no digit, gives `usual`.
int PlatformMobile::qualityFor(const std::string& model, int graphicsMemory, std::string_view list, int usual) {
    if (graphicsMemory < 1024) return 1;
    const size_t at = model.empty() ? list.npos : list.find(model);
    const size_t level = at + model.size() + 1;
    // The test for npos must come first, because `level` is meaningless when the model wasn't
    // found.
    return at != list.npos && level < list.size() && isdigit(list[level]) ? list[level] - '0' : usual;
}

void PlatformMobile::signInBy(SignInService& service, const std::string& prefix, const std::string& kind) {
    const ServiceIdentity* known = service.signedIn();
    // An identity with at least two minutes left is used without asking the player again. The
    // limit lies above the one in take, so a known identity can't fail there for its time.
    if (known && known->secondsLeft >= 120) return take(known, prefix, kind);
    // The answer may arrive after this object is gone, so the callback holds a Ref and tests it.
    // The texts are copied because the references would no longer be valid.
    service.signIn([self = Ref(*this), prefix, kind](const ServiceIdentity* identity) {
        if (self) self->take(identity, prefix, kind);
    });
}

// The single end of a sign-in by a service. No identity, an empty id or 100 seconds or less count
// as failure; the setting is then cleared so that the next start opens the menu instead of
// repeating the attempt.
void PlatformMobile::take(const ServiceIdentity* identity, const std::string& prefix, const std::string& kind) {
    if (!identity || identity->uid.empty() || identity->secondsLeft <= 100) {
        settings().set(signInKey, std::string());
        net_ = nullptr;
        showLoginMenu();
        return;
    }
    // The prefix keeps ids of different networks apart: "gpg@" and "12" give "gpg@12", while VK
    // ids stay bare. The test for "@" in gotoUserByUID relies on this.
    playerUID = prefix + identity->uid;
    secret = identity->secret;
    settings().set(signInKey, kind);
    // Runs after the id and the secret are set and before the caller hears of the success.
    if (net_) net_->signedIn();
    initDone();
}

void PlatformMobile::signInAsGuest() {
    sn = snType::mobile;
    net_ = std::make_unique<MobileBase>(*this);
    std::tie(playerUID, secret) = guestIdentity();
    settings().set(signInKey, std::string("mob"));
    settings().save();
    initDone();
}

void PlatformMobile::initDone() {
    // The target may have been destroyed in the meantime; the message is then dropped.
    if (target_) target_->send(message_);
}

void PlatformMobile::showLoginMenu() {
    Tess::OH->EndLoading();
    if (Ref<Object> menu = Tes2UI::FindObject("LogIn")) menu->setActive(true);
}

void PlatformMobile::Logout() {
    if (net_) net_->Logout();
    startRoutine(leave());
}

// Leaving removes all permanent objects except the asset packs. The scene "Entry" then creates them again.
Routine PlatformMobile::leave() {
    // The empty text makes the next begin show the login menu.
    settings().set(signInKey, std::string());
    settings().save();
    co_await nextFrame();
    for (const Ref<Object>& kept : world().keptObjects()) {
        bool isPack = kept->name().starts_with("Assets") || kept->get<AssetBase>();
        if (!isPack) world().unkeep(*kept);
    }
    co_await nextFrame();
    realtime().disconnect();    // the connection still belongs to the signed-out player
    world().load("Entry");
}

// The network

std::string PlatformMobile::GetLocale(const std::string& key) const {
    // The label of the network's link is fixed for VK players; other keys take the usual way.
    return key == "ui_sn_url" && sn == snType::vk ? "Игры ВКонтакте" : IPlatform::GetLocale(key);
}

// Two names stand for pages of the network and are looked up in net_. Without a network they open
// nothing, and any other text is treated as an address.
void PlatformMobile::openURL(const std::string& address) {
    const bool isGame = address == "ui_public_url", isNetwork = address == "ui_sn_url";
    if (!isGame && !isNetwork)
        IPlatform::openURL(address);
    else if (net_)
        net_->OpenURL(isGame ? net_->public_url : net_->sn_url);
}

// Friends and members of a clan can be guests or players of another network. Their ids have an "@".
void PlatformMobile::gotoUserByUID(const std::string& uid) {
    if (net_ && sn == snType::vk && !uid.empty() && uid.find('@') == uid.npos) net_->OpenURL(net_->GetUserUrl(uid));
}

void PlatformMobile::FillFriendsRating(Object& target, Name method) {
    if (net_)
        net_->FillFriendsRating(target, method);
    else
        IPlatform::FillFriendsRating(target, method);
}

void PlatformMobile::getFriendsToInvite(FriendCallback answer) {
    // Without a network the callback is not called, so a caller must not wait for it.
    if (net_) net_->getFriendsToInvite(std::move(answer));
}
void PlatformMobile::Invite(const std::string& uid) {
    if (net_) net_->Invite(uid);
}

List<SnMissionDesc> PlatformMobile::getMissions() { return net_ ? net_->getMissions() : List<SnMissionDesc>(); }
void PlatformMobile::gotoMission(int id) {
    if (net_) net_->gotoMission(id);
}

// Without social missions the quest counts as done.
bool PlatformMobile::isQuestDone() {
    // The list is also empty when net_ is null, so players without a network pass as well.
    if (getMissions().empty()) QuestDone();
    return IPlatform::isQuestDone();
}

}
