#pragma once

#include "game/core/BundleLibrary.h"
#include "game/server/RequestClient.h"

namespace tess {

class InventoryScript;
class Texture;
struct FastInventar;
struct FastInventarCnt;

// The persistent client of the game's own servers: asset bundles, and requests to the game server. The inventory books
// purchases, even if the page that requested them is closed. Each purchase is a wish, named by wishFor().
class ServerScript : public Component, public RequestClient {
    COMPONENT(ServerScript, Component)

public:
    ServerScript() : RequestClient(static_cast<Component&>(*this)) {}

    BundleLibrary bundles{*this};

    void require(const std::string& name, AsyncCallback done = {}) { bundles.require(name, std::move(done)); }
    void requireByTag(const std::string& tag) { bundles.requireByTag(tag); }
    bool isPending() const { return bundles.isPending(); }
    bool isDownloading() const { return bundles.isPending(); }
    bool loadingMap() const { return bundles.loadingMap(); }

    void CMD_clearcache();

    // The login. Its answer is binary.
    void LoadPlayersParams(const Ref<Object>& go, Name method);
    void Configure();    // called when the platform has set phpServer
    int serverId() const;

    // Items and money
    void BuyItem(int numItem, int itemsCount, int price);              // price: for one piece
    void giveItem(FastInventar item, int count, Reply<> done = {});    // a gift that the player has already seen
    void giveGold(int gold);
    void takeDayGift(const FastInventarCnt& gift, int day, Reply<bool> done);    // false: it was already taken
    void UseItem(int numItem);
    void TakeItem(int numItem, int itemCountNow, ServerReply done);
    void BuySpecItem(int item, int tariff);
    void BuyVIP(int tariff);
    void GetPlayerMoney(ServerReply done);
    void SaveFastInventory(const List<FastInventar>& slots);

    // Weapons
    void BuyWeapon(int weapon, ServerReply done) { Request(requests::buyWeaponForGood(weapon), std::move(done)); }
    void BuyWeapon(int weapon, int tariff, int price);    // tariff: for a day, for a week, for good
    void BuyBullets(int type, int step, int price, ServerReply done = {});
    // quality: damage, accuracy, delay or clip. `step` is the level that the player has seen.
    void UpgradeWeapon(int weapon, int quality, int step, int price, ServerReply done = {});
    void BuyWeaponSkin(int weapon, int skin);
    void UseWeaponSkin(int weapon, int skin);

    // The player
    void SaveNewName(int id, const std::string& newName);
    void BuySkin(int numSkin);
    void SetSkin(int numSkin, ServerReply done = {});    // also chooses the character that wears it
    void BuyClothes(int numClothes);
    void SetClothes(int character, const List<int>& clothes);    // by place of the body
    // Parameters: health, armour, speed, defence. UpgradeParamUnlock buys a step before its level, at twice the price.
    void UpgradeParam(int parameter, int step, int price, ServerReply done = {});
    void UpgradeParamUnlock(int parameter, int step, int price, ServerReply done = {});

    // The server's clock in Unix seconds, read when realTime() was serverLocalTime.
    double serverTime = 0;
    float serverLocalTime = 0;
    static int UnixTime();    // clock of this device
    int GetUTC() const;       // clock of the server

    bool sendStat = false;    // the server wants statistics
    bool payer = false;
    void SendStat(const std::string& event) const;
    void SendStatCount(const std::string& event, int count) const;

    void ImHere();
    void CMD_dping();    // shows a sample of a battle's result

protected:
    void created() override;
    void start() override;
    void gui() override;
    void destroyed() override;

private:
    Routine signIn(Ref<Object> go, Name method);

    using Book = void (InventoryScript::*)(const std::string&);
    void buy(std::string thing, ServerRequest request, std::function<bool()> fits, Book book, ServerReply done = {});

    const List<DownloadInfo>& downloadInfo() const { return bundles.downloadInfo; }
    void setDownloadInfo(List<DownloadInfo> list) { bundles.downloadInfo = std::move(list); }
    int assetRevision() const { return bundles.assetRevision; }
    void setAssetRevision(int revision) { bundles.assetRevision = revision; }
    float fatalWathdogTime() const { return bundles.fatalWathdogTime; }
    void setFatalWathdogTime(float time) { bundles.fatalWathdogTime = time; }
    void DownloadFailedWathdog() { bundles.DownloadFailedWathdog(); }

    List<Asset<Texture>> waitingTex;    // pictures of the turning wheel
};

}
