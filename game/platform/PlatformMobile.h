#pragma once

#include "game/platform/IPlatform.h"
#include "game/platform/SignInService.h"

#include <memory>

namespace tess {

// Devices, and every desktop: signs the player in the way that he chose last, else by the system's own service, and shows
// the login menu when that fails.
class PlatformMobile : public IPlatform {
    COMPONENT(PlatformMobile, IPlatform)

public:
    // Where the way of signing in is remembered: "vk", "gpg", "mob", or empty for the login menu.
    static constexpr const char* signInKey = "socialmenu.sn2";

    std::string playStoreUrlAndroid;    // the page of the game in the store
    List<std::string> assetPath;

    platformType platform() const override { return platformType::mobile; }
    void Init(const Ref<Object>& target, Name message) override;
    void InitAsVK(const Ref<Object>& target, Name message);
    void InitAsGoogle(const Ref<Object>& target, Name message);
    void InitAsGuest(const Ref<Object>& target, Name message);
    void Logout() override;
    void ShowAppHomepage() override { openURL(playStoreUrlAndroid); }

    static std::string localeFor(std::string_view systemLanguage);

protected:
    void created() override;
    void start() override;

private:
    Routine begin();
    Routine leave();
    void initPlatform();
    void signInBy(SignInService& service, const std::string& prefix, const std::string& kind);
    void signInAsGuest();
    void showLoginMenu();
    void initDone();

    Ref<Object> target_;
    Name message_;
    std::unique_ptr<SignInService> vk_, google_;
};

}
