/*
 * Declares the Facebook variant of PageNetwork, with its own launch data, payments, friend search,
 * posts and missions. Between calls an object keeps the address of the service, an access token
 * and the player's currency with its rate.
 */
#pragma once

#include "game/platform/PageNetwork.h"

namespace tess {

class PlatformFB final : public PageNetwork {
public:
    explicit PlatformFB(PlatformWeb& host);

    void GetWebData(const std::string& launch) override;
    void OnUserInfo(const Json& user) override;
    void ShowPayment(float price, float coins) override;

    std::string GetUserUrl(const std::string& uid) const override {
        return "https://www.facebook.com/profile.php?id=" + uid;
    }
    Routine TakeScreenshot() override;
    void PostLevelUpOnWall(int level) override;
    void PostWeaponOnWall(int weapon) override;
    void PostMissionOnWall(int mission) override;
    void PostBonusOnWall() override;

    List<SnMissionDesc> getMissions() override;

private:
    Routine findFriends(FoundFriends found) override;
    Transfer wwwreq(const std::string& path, const Parameters& parameters) const;

    std::string api_server = "https://graph.facebook.com/", access_token, currency;
    // Starts at 0, which is no usable rate, so nothing may divide by it before it is set.
    float usd_exchange_inverse = 0;    // units of the player's currency for a dollar
};

}
