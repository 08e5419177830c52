#pragma once

#include "game/platform/PageNetwork.h"
#include "game/progress/PackInfo.h"

namespace tess {

// The game in a web page. The page of a social network identifies the player, takes payments and shows posts.
// In a page without a network the player is a guest.
class PlatformWeb : public IPlatform {
    COMPONENT(PlatformWeb, IPlatform)

public:
    platformType platform() const override { return platformType::web; }
    void Init(const Ref<Object>& target, Name message) override;
    void InitDone();    // called by the network when the player's identity is known

    // Receives a message of the page by the name of its callback, such as "PageVars". A malformed text changes nothing.
    void hear(const std::string& callback, const std::string& text);

    bool hasMoneyIcon() const override { return net_ && net_->hasMoneyIcon; }
    std::string moneyName() const override { return net_ ? net_->moneyName : ""; }
    float moneyValue() const override { return net_ ? net_->moneyValue : 1; }
    std::string MoneyValueStr(int package) const override;
    std::string MoneyNameItem(const FastInventar& item) const override;
    std::string MoneyNameFor(const std::string& kind, int number) const override;
    std::optional<std::string> MoneyNameForPack(const PackInfo& pack) const override;
    bool sellsPacks() const override { return net_ && net_->sellsItems(); }
    bool sellsCoins() const override { return net_ != nullptr; }
    bool showsVideos() const override { return false; }
    void ShowPayment(int package, const Ref<Object>& go, Name method) override;
    void BuyVIP(int tariff, const Ref<Object>& go, Name method) override;
    void BuyPack(const PackInfo& pack) override;

    void FillFriendsRating(Object& target, Name method) override;
    bool canInviteFriends() const override { return net_ != nullptr; }
    void InviteFrends() override;
    void gotoUserByUID(const std::string& uid) override;
    void openURL(const std::string& address) override;

    bool canPostOnWall() const override { return net_ != nullptr; }
    void TakeScreenshot() override;
    void PostLevelUpOnWall(int level) override;
    void PostWeaponOnWall(int weapon) override;
    void PostItemOnWall(int item) override;
    void PostSpecOnWall(int item) override;
    void PostMissionOnWall(int mission) override;
    void PostBonusOnWall() override;

    List<SnMissionDesc> getMissions() override;
    void gotoMission(int id) override;
    bool isQuestDone() override;

    // Finds the game's language for a browser's or network's one, such as "uk_UA".
    static std::string localeFor(const std::string& language);

protected:
    void created() override;
    void start() override;

private:
    void PageVars(const std::string& settings);
    void OnUserInfo(const std::string& user);
    void OnOrderSuccess(const std::string& payment);
    void OnOrderSuccess2(const std::string& payment);
    Routine begin();
    void initPlatform();
    void useServer(const std::string& server, const std::string& assets);

    std::unique_ptr<PageNetwork> net_;    // null for guests
    Ref<Object> target_;
    Name message_;
    // The object and the message for a payment. The page doesn't name the paid thing, so the last request counts.
    Ref<Object> buyer_;
    Name whenPaid_;
    PackInfo pack_;
};

}
