#pragma once

#include "engine/base/Json.h"
#include "engine/net/HttpClient.h"
#include "game/platform/SocialNetBase.h"

#include <map>

namespace tess {

class PlatformWeb;

// A social network whose page holds the game. Functions of that page show payments, posts and invitations. Friends and pictures
// come over the network's web service.
class PageNetwork : public SocialNetBase {
public:
    PageNetwork(PlatformWeb& host, const std::string& name);

    // Player numbers of different networks can be equal, so the game adds the network's name: "ok@5". Players of VK have none,
    // because phones sign them in with their bare number, too.
    const std::string prefix;
    std::string playerUID;    // the player's number on this network
    bool hasMoneyIcon = true;
    std::string moneyName = "RUB";
    float moneyValue = 1;    // units of the network's money for one unit of the bank's prices

    // Signs the player in with the launch parameters of the page, "viewer_id=5&auth_key=…&".
    virtual void GetWebData(const std::string& launch) = 0;
    virtual void OnUserInfo(const Json&) {}

    virtual void ShowPayment(float price, float coins) = 0;
    virtual bool sellsItems() const { return false; }    // the network sells packs and VIP
    virtual std::string priceOfVip(int) const { return {}; }
    virtual void BuyPack(const PackInfo&) {}
    virtual void BuyVIP(int) {}

    void FillFriendsRating(Object& target, Name method) final;
    virtual void gotoUserByUID(const std::string& uid);
    virtual Routine TakeScreenshot() = 0;
    virtual void PostLevelUpOnWall(int) {}
    virtual void PostWeaponOnWall(int) {}
    virtual void PostItemOnWall(int) {}
    virtual void PostSpecOnWall(int) {}
    virtual void PostMissionOnWall(int) {}
    virtual void PostBonusOnWall() {}

    List<SnMissionDesc> getMissions() override;
    void gotoMission(int id) override;

protected:
    using Parameters = std::map<std::string, std::string>;
    using Friends = List<Asset<FriendRecord>>;
    static Parameters read(const std::string& launch);
    Asset<FriendRecord> recordOf(const std::string& uid, std::string name = "", std::string picture = "") const;

    // The player's friends who play. `found` stays empty when the network doesn't answer.
    using FoundFriends = std::shared_ptr<std::optional<Friends>>;
    virtual Routine findFriends(FoundFriends found) = 0;
    void noteFriends(size_t count);    // three friends who play complete a social mission

    static Form pictureOfScreen(const char* field);    // call it after `co_await frameEnd()`
    static void postOnWall(const std::string& text, const std::string& picture);
    static std::string newRank(int level);

    PlatformWeb& host_;
    Asset<SNViral> viralConfig;

private:
    Routine sendFriends(Ref<Object> target, Name method);
};

// The address of a signed call. The signature covers `before`, all parameters in their order, and the secret.
std::string signedAddress(const std::string& address, const std::map<std::string, std::string>& parameters,
                          const std::string& before, const std::string& secret);

}
