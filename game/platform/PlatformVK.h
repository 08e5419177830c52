#pragma once

#include "game/platform/PageNetwork.h"

namespace tess {

class PlatformVK final : public PageNetwork {
public:
    explicit PlatformVK(PlatformWeb& host) : PageNetwork(host, "vk") {}

    void GetWebData(const std::string& launch) override;
    void OnUserInfo(const Json& user) override;

    void ShowPayment(float price, float coins) override;
    bool sellsItems() const override { return true; }
    std::string priceOfVip(int tariff) const override;
    void BuyPack(const PackInfo& pack) override;
    void BuyVIP(int tariff) override;

    std::string GetUserUrl(const std::string& uid) const override { return "https://vk.com/id" + uid; }
    Routine TakeScreenshot() override;
    void PostLevelUpOnWall(int level) override;
    void PostWeaponOnWall(int weapon) override;
    void PostItemOnWall(int item) override;
    void PostSpecOnWall(int item) override;
    void PostMissionOnWall(int mission) override;

    List<SnMissionDesc> getMissions() override;
    void gotoMission(int id) override;

private:
    Routine findFriends(FoundFriends found) override;
    Transfer call(const std::string& method, const std::vector<std::pair<std::string, std::string>>& parameters) const;

    std::string api_server = "https://api.vk.com/", access_token;
};

}
