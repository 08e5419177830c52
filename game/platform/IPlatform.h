#pragma once

#include "engine/graphics/Texture.h"
#include "engine/scene/Object.h"
#include "game/platform/records.h"

#include <functional>
#include <string>

namespace tess {

// The platform that the game runs on: who the player is there, its money, friends, pages and posts. Tess::SN holds the one
// that runs. What a platform doesn't have answers as if there was nothing of it.
class IPlatform : public Component {
    COMPONENT(IPlatform, Component)

public:
    // Signs the player in; the target gets the message when that has worked.
    virtual void Init(const Ref<Object>& target, Name message) = 0;
    virtual void Logout() {}

    // The player. All of it is final once he is signed in.
    virtual platformType platform() const = 0;
    std::string platformName() const;
    bool isMobile() const { return platform() == platformType::mobile; }
    std::string playerUID;       // "mob@…" for a guest
    std::string secret;          // what proves the sign-in to the game server
    std::string sessionKey;
    std::string refSite;
    int sex = 0, age = 0;
    std::string locale = "en_US";
    snType sn = snType::none;
    Asset<FriendRecord> playerInfo;

    // Money
    Asset<Texture> moneyIcon;
    virtual bool hasMoneyIcon() const { return false; }
    virtual std::string moneyName() const { return {}; }
    virtual float moneyValue() const { return 1; }
    virtual bool isPriceReady() const { return true; }
    virtual std::string MoneyValueStr(int) const { return "?"; }
    virtual std::string MoneyNameFor(const std::string&, int) const { return "0 USD"; }
    virtual void InitPayments() {}

    // Friends and pages
    virtual void FillFriendsRating(Object& target, Name method);    // an array of FriendRecord, as the message
    virtual bool canInviteFriends() const { return false; }
    virtual bool canPostOnWall() const { return false; }
    virtual void openURL(const std::string& address);
    virtual void TakeScreenshot() {}
    virtual void ShowAppHomepage() {}
    virtual void ShowRateApp() { ShowAppHomepage(); }
    virtual bool isQuestDone() const { return true; }

protected:
    void created() override;
    void destroyed() override;
};

}
