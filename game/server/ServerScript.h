#pragma once

#include "game/server/RequestClient.h"

namespace tess {

class Json;
class Texture;
struct FastInventar;

// The persistent client of the game's own servers: asset bundles, and requests to the game server. Answers go to a
// callback, or as a message to an object; see InventoryScript for those of purchases.
class ServerScript : public Component, public RequestClient {
    COMPONENT(ServerScript, Component)

public:
    ServerScript() : RequestClient(static_cast<Component&>(*this)) {}

    BundleLibrary bundles{*this};

    void require(const std::string& name, AsyncCallback done = {}) { bundles.require(name, std::move(done)); }
    void requireByTag(const std::string& tag) { bundles.requireByTag(tag); }
    void requireResource(const std::string& path, AsyncCallback done = {}) {
        require(path.substr(0, path.find('/')), std::move(done));
    }
    bool isPending() const { return bundles.isPending(); }
    bool isDownloading() const { return bundles.isPending(); }
    bool loadingMap() const { return bundles.loadingMap(); }

    void CMD_clearcache();

    // The login; its answer is bytes.
    void LoadPlayersParams(const Ref<Object>& go, Name method);
    void Configure();    // the platform has set phpServer
    int serverId() const;

    // Items and money
    using Target = Ref<Object>;
    using JSONServerCallback = std::function<void(const Json& answer)>;
    void BuyItem(int numItem, int itemsCount, const Target& go, Name method);
    void giveItem(FastInventar item, int count, AsyncCallback done = {});    // a gift that the game has shown
    void giveGold(int gold);
    void UseItem(int numItem);
    void TakeItem(int numItem, int itemCountNow, const Target& go, Name method);
    void BuySpecItem(int numSpecItem, int tariff, const Target& go, Name method);
    void BuyCubes(int numCubes, int numDays, const Target& go, Name method);
    void BuyVIP(int numVIP, const Target& go, Name method) { startRoutine(_BuyVIP(numVIP, go, method)); }
    Routine _BuyVIP(int numVIP, const Target& go, Name method);
    void GetPlayerMoney(const Target& go, Name method);
    void GoldToMoney(int numGold, const Target& go, Name method);
    void SaveFastInventory(const List<FastInventar>& slots);

    // Weapons
    void BuyWeapon(int numWeapon, const Target& go, Name method);
    void BuyWeapon(int numWeapon, int tariff, const Target& go, Name method);    // for a day, a week, for good
    void BuyBullets(int typeBullets, int tariff, const Target& go, Name method);
    void UpgradeWeapon(int weapon, int quality, JSONServerCallback done);    // damage, accuracy, delay, clip
    void BuyWeaponSkin(int weapon, int skin, const Target& go, Name method);
    void UseWeaponSkin(int weapon, int skin, const Target& go, Name method);

    // The player
    void SaveNewName(int id, const std::string& newName);
    void BuySkin(int numSkin, const Target& go, Name method);
    void SetSkin(int numSkin);
    void BuyClothes(int numClothes, const Target& go, Name method);
    void SetClothes(const std::string& clothes);
    void UpgradeParam(int numParam, const Target& go, Name method);          // health, armour, speed, defence
    void UpgradeParamUnlock(int numParam, const Target& go, Name method);    // before its level, at twice the price

    // The server's clock in Unix seconds, taken at serverLocalTime of realTime().
    double serverTime = 0;
    float serverLocalTime = 0;
    static int UnixTime();    // of this device
    int GetUTC() const;       // of the server

    bool sendStat = false;    // as the server wants it
    bool payer = false;
    void SendStat(const std::string& event) const;
    void SendStatCount(const std::string& event, int count) const;

    void ImHere();
    void CMD_dping();    // a sample of a battle's result

protected:
    void created() override;
    void start() override;
    void gui() override;
    void destroyed() override;

private:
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
