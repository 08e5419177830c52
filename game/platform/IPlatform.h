#pragma once

#include "engine/scene/Object.h"
#include "game/platform/records.h"

#include <array>
#include <functional>
#include <optional>
#include <string>

namespace tess {

class Json;
class Texture;
struct FastInventar;
struct PackInfo;
struct ServerRequest;

// The platform that the game runs on: the player's identity there, its money, friends, pages and posts. Tess::SN holds
// the running one. Functions of missing services answer as if the player had none of their things.
class IPlatform : public Component {
    COMPONENT(IPlatform, Component)

public:
    // Signs the player in, and then sends the message to the target.
    virtual void Init(const Ref<Object>& target, Name message) = 0;
    virtual void Logout() {}
    Ref<Object> loader;    // gets "LoadDataFromNetwork" after the sign-in; empty in scenes without a loader

    // The player. These fields are final after the sign-in.
    virtual platformType platform() const = 0;
    std::string platformName() const;
    bool isMobile() const { return platform() == platformType::mobile; }
    std::string playerUID;    // "mob@…" for a guest
    std::string secret;       // proves the sign-in to the game server
    std::string sessionKey;
    std::string refSite;
    int sex = 0, age = 0;
    std::string locale = "en_US";
    snType sn = snType::none;
    Asset<FriendRecord> playerInfo;
    virtual std::string GetLocale(const std::string& key) const;    // texts that differ by platform

    // Real money. Prices are texts; a thing without a price isn't for sale here.
    Asset<Texture> moneyIcon;
    virtual bool hasMoneyIcon() const { return false; }
    virtual std::string moneyName() const { return {}; }
    virtual float moneyValue() const { return 1; }
    virtual bool isPriceReady() const { return true; }
    virtual std::string MoneyValueStr(int) const { return "?"; }                    // price of a package of coins
    virtual std::string MoneyNameItem(const FastInventar&) const { return "?"; }    // price of the pack with this thing
    virtual std::string MoneyNameFor(const std::string&, int) const { return "0 USD"; }    // of a product: "vip"
    virtual std::optional<std::string> MoneyNameForPack(const PackInfo&) const { return {}; }
    virtual bool sellsPacks() const { return true; }    // packs and VIP
    virtual bool sellsCoins() const { return true; }
    virtual bool showsVideos() const { return true; }    // adverts for which the player gets coins
    virtual void InitPayments() {}
    // The target gets the message after the payment.
    virtual void ShowPayment(int, const Ref<Object>&, Name) {}
    virtual void BuyVIP(int, const Ref<Object>&, Name) {}
    virtual void BuyPack(const PackInfo&) {}

    // Friends and pages
    virtual void FillFriendsRating(Object& target, Name method);    // the message brings an array of FriendRecord
    virtual bool canInviteFriends() const { return false; }
    virtual void InviteFrends() {}    // the network's own box
    virtual void gotoUserByUID(const std::string&) {}
    // "ui_public_url" stands for the game's page on the network, and "ui_sn_url" for the network's own page.
    virtual void openURL(const std::string& address);
    virtual bool checkGroupLink(const std::string&) const { return true; }    // true for a valid link of a clan
    virtual void ShowAppHomepage() {}
    virtual void ShowRateApp() { ShowAppHomepage(); }

    // Posts to the player's friends
    virtual bool canPostOnWall() const { return false; }
    virtual void TakeScreenshot() {}
    virtual void PostLevelUpOnWall(int) {}
    virtual void PostWeaponOnWall(int) {}
    virtual void PostItemOnWall(int) {}
    virtual void PostSpecOnWall(int) {}
    virtual void PostSkinOnWall(int) {}
    virtual void PostClothesOnWall(int) {}
    virtual void PostMissionOnWall(int) {}
    virtual void PostBonusOnWall() {}

    // Social missions. Their numbers begin at 1, their flags at 0.
    SocialQuest socialQuest;
    virtual List<SnMissionDesc> getMissions() { return {}; }
    virtual void gotoMission(int) {}
    virtual void OnMissionDone(const std::string& number);
    bool isMissionDone(int mission) const { return missionsDone_ >> mission & 1; }
    virtual bool isQuestDone() { return questDone_; }
    void QuestDone() { questDone_ = true; }
    void missionsFromServer(const Json& quest);

    // Tasks of the game's partners
    virtual void gotoViralTask(int event, int task);
    bool isViralTaskDone(int event, int task) const { return viral_[event].state >> task & 1; }
    void EventDone(int event, std::function<void()> onTakeBonus);
    bool isViralEventDone(int event, std::function<void(int state)> answer = {});    // the answer comes from the server
    const ViralEvent& getViralEvent(int event) const { return viral_[event]; }

protected:
    void created() override;
    void destroyed() override;

private:
    void sendViralState(ServerRequest request, int event, std::function<void(int state)> answer);

    uint32_t missionsDone_ = 0;
    bool questDone_ = false;
    std::array<ViralEvent, 1> viral_;
};

}
