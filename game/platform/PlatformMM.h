/*
 * Declares the My World variant of PageNetwork. Its own part is the signed address that addressOf
 * builds from the stored session data; friend search and screenshots are routines that span
 * several frames.
 */
#pragma once

#include "game/platform/PageNetwork.h"

namespace tess {

// Mail.ru's "My World".
class PlatformMM final : public PageNetwork {
public:
    explicit PlatformMM(PlatformWeb& host) : PageNetwork(host, "mm") {}

    void GetWebData(const std::string& launch) override;
    void ShowPayment(float price, float coins) override;

    void gotoUserByUID(const std::string& uid) override;
    Routine TakeScreenshot() override;
    void PostLevelUpOnWall(int level) override;
    void PostWeaponOnWall(int weapon) override;
    void PostMissionOnWall(int mission) override;
    void PostBonusOnWall() override;

private:
    Routine findFriends(FoundFriends found) override;
    std::string addressOf(const std::string& method, Parameters parameters = {}) const;

    // Only the address has a default. The others are empty until GetWebData fills them.
    std::string api_server = "https://www.appsmail.ru/platform/api", api_id, session_key, private_key;
};

}
