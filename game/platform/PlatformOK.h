/*
 * Declares the Odnoklassniki variant of PageNetwork. Requests to the service go through wwwreq,
 * which adds the session's data to them, while the page handles payments.
 */
#pragma once

#include "game/platform/PageNetwork.h"

namespace tess {

class PlatformOK final : public PageNetwork {
public:
    explicit PlatformOK(PlatformWeb& host) : PageNetwork(host, "ok") {}

    void GetWebData(const std::string& launch) override;
    void ShowPayment(float price, float coins) override;

    std::string GetUserUrl(const std::string& uid) const override { return "https://ok.ru/profile/" + uid; }
    Routine TakeScreenshot() override;
    void PostLevelUpOnWall(int level) override;
    void PostWeaponOnWall(int weapon) override;
    void PostMissionOnWall(int mission) override;
    void PostBonusOnWall() override;

private:
    Routine findFriends(FoundFriends found) override;
    Transfer wwwreq(const std::string& method, const std::string& format, Parameters parameters = {}) const;

    /* None has a default, not even the address, so requests need a finished GetWebData. */
    std::string api_server, application_key, session_key, session_secret_key;
};

}
