#pragma once

#include "game/platform/IPlatform.h"
#include "game/platform/SignInService.h"
#include "game/platform/SocialNetBase.h"
#include "game/platform/TrialStore.h"

#include <map>
#include <memory>
#include <set>

namespace tess {

// The platform of phones and desktops. It signs the player in the way he chose last, or with the system's service. The login
// menu appears when that fails.
class PlatformMobile : public IPlatform {
    COMPONENT(PlatformMobile, IPlatform)

public:
    // The setting with the way to sign in: "vk", "gpg", "mob", or empty for the login menu.
    static constexpr const char* signInKey = "socialmenu.sn2";

    // Builds for phones replace these with the real services.
    std::unique_ptr<VkService> vk = std::make_unique<NoVk>();
    std::unique_ptr<SignInService> google = std::make_unique<NoSignIn>();
    std::unique_ptr<Store> store = std::make_unique<TrialStore>(*this);

    std::string playStoreUrlAndroid;    // the page of the game in the store
    List<std::string> assetPath;

    platformType platform() const override { return platformType::mobile; }
    void Init(const Ref<Object>& target, Name message) override;
    void InitAsVK(const Ref<Object>& target, Name message);
    void InitAsPlatformSpecific(const Ref<Object>& target, Name message);
    void InitAsGoogle(const Ref<Object>& target, Name message);
    void InitAsGuest(const Ref<Object>& target, Name message);
    void Logout() override;

    bool isPriceReady() const override { return isPriceReady_; }
    std::string MoneyValueStr(int package) const override;
    std::string MoneyNameItem(const FastInventar& item) const override;
    std::string MoneyNameFor(const std::string& kind, int number) const override;
    std::optional<std::string> MoneyNameForPack(const PackInfo& pack) const override;
    void InitPayments() override;
    void ShowPayment(int package, const Ref<Object>& go, Name method) override;
    void BuyVIP(int tariff, const Ref<Object>& go, Name method) override;
    void BuyPack(const PackInfo& pack) override;

    std::string GetLocale(const std::string& key) const override;
    void openURL(const std::string& address) override;
    void ShowAppHomepage() override { openURL(playStoreUrlAndroid); }
    void gotoUserByUID(const std::string& uid) override;
    void FillFriendsRating(Object& target, Name method) override;
    bool canInviteFriends() const override { return sn == snType::vk; }
    void getFriendsToInvite(FriendCallback answer);
    void Invite(const std::string& uid);
    List<SnMissionDesc> getMissions() override;
    void gotoMission(int id) override;
    bool isQuestDone() override;

    static std::string localeFor(std::string_view systemLanguage);
    // The level of quality for a device. An entry of `list` is the device's name and the level: "VirtualBox=0".
    static int qualityFor(const std::string& model, int graphicsMemory, std::string_view list, int usual);

protected:
    void created() override;
    void start() override;

private:
    Routine begin();
    Routine leave();
    void initPlatform();
    void DetectQuality();
    void signInBy(SignInService& service, const std::string& prefix, const std::string& kind);
    void take(const ServiceIdentity* identity, const std::string& prefix, const std::string& kind);
    void signInAsGuest();
    void showLoginMenu();
    void initDone();

    std::optional<std::string> priceOf(const std::string& product) const;
    void paid(const std::string& product);
    void tellOfPack(const PackInfo& pack);
    bool isPriceReady_ = false;
    std::set<int> ordered_;                                         // the numbers of packs that were ordered in this run
    std::map<std::string, std::pair<Ref<Object>, Name>> buyers_;    // by product: the object and the message for its payment

    Ref<Object> target_;
    Name message_;
    std::unique_ptr<SocialNetBase> net_;    // null after a first sign-in with Google
};

}
