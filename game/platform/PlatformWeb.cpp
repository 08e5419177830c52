#include "game/platform/PlatformWeb.h"

#include "engine/app/App.h"
#include "engine/app/Page.h"
#include "engine/app/device.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/FieldTypes.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/platform/PlatformFB.h"
#include "game/platform/PlatformMM.h"
#include "game/platform/PlatformMobile.h"
#include "game/platform/PlatformOK.h"
#include "game/platform/PlatformVK.h"
#include "game/platform/guest.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

namespace tess {

namespace {

// Writes "viewer_id=5&auth_key=…&", in the order of the settings.
std::string launchParameters(const Json& settings) {
    std::string text;
    for (const auto& [key, value] : settings.members()) text += key + "=" + value.text() + "&";
    return text;
}

std::string pageOf(snType network) { return fields::printEnum(static_cast<int>(network), enumNames(network)); }

// A full screen would hide the boxes of the page, and the player needs the cursor for them.
void showPage() { screen().setFullScreen(false); }
void showPageWithCursor() {
    showPage();
    input::setCursorLocked(false);
}

}

void PlatformWeb::describe(Describe<PlatformWeb>&) {}

std::string PlatformWeb::localeFor(const std::string& language) {
    const std::string locale = PlatformMobile::localeFor(language.substr(0, 2));
    return findAsset<TextAsset>(locale) ? locale : LocaleTypes::EN;
}

// Three of the four networks are Russian. Facebook and guests set their own language.
void PlatformWeb::created() {
    IPlatform::created();
    locale = LocaleTypes::RU;
}

void PlatformWeb::start() { startRoutine(begin()); }
Routine PlatformWeb::begin() {
    co_await nextFrame();    // the loader sets `loader` in the first frame
    if (loader) Init(loader, "LoadDataFromNetwork");
}

void PlatformWeb::Init(const Ref<Object>& target, Name message) {
    target_ = target;
    message_ = message;
    page().call("SendSettingsToPlayer");
}

void PlatformWeb::hear(const std::string& callback, const std::string& text) {
    static const std::map<std::string, void (PlatformWeb::*)(const std::string&)> callbacks = {
        {"PageVars", &PlatformWeb::PageVars},
        {"OnUserInfo", &PlatformWeb::OnUserInfo},
        {"OnOrderSuccess", &PlatformWeb::OnOrderSuccess},
        {"OnOrderSuccess2", &PlatformWeb::OnOrderSuccess2},
        {"OnMissionDone", &PlatformWeb::OnMissionDone},
        {"APICallback", nullptr}};    // no network uses this callback
    const auto found = callbacks.find(callback);
    if (found == callbacks.end()) return logWarning("the page calls an unknown function: " + callback);
    try {
        if (found->second) (this->*found->second)(text);
    } catch (const std::exception&) {
        logError("the page has called " + callback +
                 " with unreadable data");    // the text isn't logged, since it may contain a token
    }
}

void PlatformWeb::PageVars(const std::string& text) {
    const Json settings = Json::parse(text);
    const auto network = static_cast<snType>(fields::parseEnum(settings["sn"].text(), enumNames(snType{})));
    if (pageOf(network) == std::to_string(static_cast<int>(network)))
        throw std::invalid_argument("there is no such network");
    const std::string launch = launchParameters(settings);
    auto value = [&](const char* key, const std::string& otherwise) {
        const Json* found = settings.find(key);
        return found ? found->text() : otherwise;
    };

    sn = network;
    initPlatform();
    if (Tess::SS) {
        Tess::SS->phpServer = value("server", "");
        Tess::SS->mainPhpScript = value("mainPhpScript", "mainScript.php");
        Tess::SS->bundles.assetPaths = {value("assets", "")};
        Tess::SS->Configure();
    }
    if (TessApp::isWebPlayer()) useServer(value("server", ""), value("assets", ""));
    refSite = value("ref", refSite);
    secret = value("secret", secret);
    if (net_) net_->GetWebData(launch);
    if (sn != snType::mobile) return;
    locale = localeFor(systemLanguage());
    std::tie(playerUID, secret) = guestIdentity();
    InitDone();
}

// The relay is on the same host as the game server.
void PlatformWeb::useServer(const std::string& server, const std::string& assets) {
    if (const size_t host = server.find("://"); host != server.npos)
        App::current().setServer(server.substr(0, server.find('/', host + 3)));
    if (!assets.empty()) setAssetFolder(assets);
}

// Replacing net_ cancels the routines of the former network.
void PlatformWeb::initPlatform() {
    std::unique_ptr<PageNetwork> chosen;
    if (sn == snType::vk) chosen = std::make_unique<PlatformVK>(*this);
    if (sn == snType::ok) chosen = std::make_unique<PlatformOK>(*this);
    if (sn == snType::mm) chosen = std::make_unique<PlatformMM>(*this);
    if (sn == snType::fb) chosen = std::make_unique<PlatformFB>(*this);
    if (!chosen) return;
    stopRoutines();
    net_ = std::move(chosen);
    moneyIcon = findAsset<Texture>("pictures/money/" + pageOf(sn));
}

void PlatformWeb::InitDone() {
    if (Tess::GPS) Tess::GPS->SetLocale(locale);
    if (net_) playerUID = net_->prefix + net_->playerUID;
    auto goOn = [this] {
        if (target_) target_->send(message_);
    };
    if (!TessApp::isWebPlayer()) return goOn();
    // The first download of a page is enough for the sign-in. The menu is loaded now.
    if (!Tess::SS->bundles.findMapInfo("Menu")) {
        DownloadInfo& menu = Tess::SS->bundles.downloadInfo.emplace_back();
        menu.name = "Menu";
        menu.path = "../page/menu.bundle";
        menu.isPackage = true;
    }
    Tess::SS->require("Menu", goOn);
}

void PlatformWeb::OnUserInfo(const std::string& user) {
    const Json info = Json::parse(user);
    if (net_) net_->OnUserInfo(info);
}

// Payments

std::string PlatformWeb::MoneyValueStr(int package) const {
    return formatNumber(Tess::GPS->exchangeSpec[package][0] * moneyValue(), "0.#");
}

std::string PlatformWeb::MoneyNameItem(const FastInventar& item) const {
    return MoneyNameForPack(PackBox::FindPackOfItem(item)).value_or("");
}

std::string PlatformWeb::MoneyNameFor(const std::string& kind, int number) const {
    return kind == "vip" && sellsPacks() ? net_->priceOfVip(number) : "";
}

std::optional<std::string> PlatformWeb::MoneyNameForPack(const PackInfo& pack) const {
    return sellsPacks() ? std::optional(std::to_string(pack.price)) : std::nullopt;
}

void PlatformWeb::ShowPayment(int package, const Ref<Object>& go, Name method) {
    if (!net_) return;
    const List<float>& row = Tess::GPS->exchangeSpec[package];
    buyer_ = go;
    whenPaid_ = method;
    showPage();
    net_->ShowPayment(row[0], row[3]);
}

void PlatformWeb::BuyVIP(int tariff, const Ref<Object>& go, Name method) {
    if (!sellsPacks()) return;
    buyer_ = go;
    whenPaid_ = method;
    showPage();
    net_->BuyVIP(tariff);
}

void PlatformWeb::BuyPack(const PackInfo& pack) {
    if (!sellsPacks()) return;
    buyer_ = Tess::IS->owner();
    whenPaid_ = "PackAnswer";
    pack_ = pack;
    showPage();
    net_->BuyPack(pack);
}

void PlatformWeb::OnOrderSuccess(const std::string&) {
    ++Tess::GPS->playerVoices;
    if (whenPaid_ == Name("PackAnswer")) {
        PackBox::noteArrival(pack_);
        PackBox::noteStarterBought(pack_);
    }
    if (buyer_) buyer_->send(whenPaid_);
}
void PlatformWeb::OnOrderSuccess2(const std::string& payment) {
    if (sn != snType::fb) OnOrderSuccess(payment);
}

// Friends, pages and posts

void PlatformWeb::FillFriendsRating(Object& target, Name method) {
    if (net_)
        net_->FillFriendsRating(target, method);
    else
        IPlatform::FillFriendsRating(target, method);
}

void PlatformWeb::InviteFrends() { page().call("InviteFrends"); }

void PlatformWeb::gotoUserByUID(const std::string& uid) {
    if (!net_ || !uid.starts_with(net_->prefix)) return;
    const std::string number = uid.substr(net_->prefix.size());
    // Only players of this network have a page here.
    if (!number.empty() && number.find('@') == number.npos) net_->gotoUserByUID(number);
}

void PlatformWeb::openURL(const std::string& address) {
    page().call("OpenUrl", Json::array(address));    // the page also knows "ui_public_url" and "ui_sn_url"
}

void PlatformWeb::TakeScreenshot() {
    if (net_) startRoutine(net_->TakeScreenshot());
}

void PlatformWeb::PostLevelUpOnWall(int level) {
    if (net_) net_->PostLevelUpOnWall(level);
}
void PlatformWeb::PostWeaponOnWall(int weapon) {
    if (net_) net_->PostWeaponOnWall(weapon);
}
void PlatformWeb::PostItemOnWall(int item) {
    if (!net_) return;
    showPageWithCursor();
    net_->PostItemOnWall(item);
}
void PlatformWeb::PostSpecOnWall(int item) {
    if (!net_) return;
    showPageWithCursor();
    net_->PostSpecOnWall(item);
}
void PlatformWeb::PostMissionOnWall(int mission) {
    if (!net_) return;
    showPageWithCursor();
    net_->PostMissionOnWall(mission);
}
void PlatformWeb::PostBonusOnWall() {
    if (!net_) return;
    showPage();
    net_->PostBonusOnWall();
}

// Social missions

List<SnMissionDesc> PlatformWeb::getMissions() {
    if (!net_) return {};
    page().call("GetMissionStatus");
    return net_->getMissions();
}
void PlatformWeb::gotoMission(int id) {
    if (net_) net_->gotoMission(id);
}

// Without a network the quest counts as done.
bool PlatformWeb::isQuestDone() { return !net_ || IPlatform::isQuestDone(); }

}
