#pragma once

#include "game/server/RequestClient.h"

namespace tess {

class Texture;
struct FastInventar;

// The persistent client of the game's own servers: asset bundles, and requests to the game server. The answers to purchases
// go to the inventory:
//
//     Tess::SS->BuyItem(item, count, answerTo(Tess::IS->owner(), "BuyItemDone"));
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

    // The login; its answer is bytes.
    void LoadPlayersParams(const Ref<Object>& go, Name method);
    void Configure();    // the platform has set phpServer
    int serverId() const;

    // Items and money
    void BuyItem(int numItem, int itemsCount, ServerCallback done);
    void giveItem(FastInventar item, int count, AsyncCallback done = {});    // a gift that the game has shown
    void giveGold(int gold);
    void UseItem(int numItem);
    void TakeItem(int numItem, int itemCountNow, ServerCallback done);
    void BuySpecItem(int item, int tariff, ServerCallback done) {
        Request(requests::rentSpecial(item, tariff), std::move(done));
    }
    void BuyVIP(int tariff, ServerCallback done) { Request(requests::buyVip(tariff), std::move(done)); }
    void GetPlayerMoney(ServerCallback done);
    void SaveFastInventory(const List<FastInventar>& slots);

    // Weapons
    void BuyWeapon(int weapon, ServerCallback done) { Request(requests::buyWeaponForGood(weapon), std::move(done)); }
    void BuyWeapon(int weapon, int tariff, ServerCallback done);    // for a day, a week, for good
    void BuyBullets(int type, int tariff, ServerCallback done) {
        Request(requests::buyAmmunition(type, tariff), std::move(done));
    }
    void UpgradeWeapon(int weapon, int quality, ServerCallback done);    // damage, accuracy, delay, clip; not when refused
    void BuyWeaponSkin(int weapon, int skin, AsyncCallback done);
    void UseWeaponSkin(int weapon, int skin, ServerCallback done);

    // The player
    void SaveNewName(int id, const std::string& newName);
    void BuySkin(int numSkin, ServerCallback done);
    void SetSkin(int numSkin);
    void BuyClothes(int numClothes, ServerCallback done);
    void SetClothes(int character, const List<int>& clothes);    // by place
    // Health, armour, speed, defence; the second one before their level, at twice the price.
    void UpgradeParam(int parameter, ServerCallback done) { Request(requests::raiseParameter(parameter), std::move(done)); }
    void UpgradeParamUnlock(int parameter, ServerCallback done) {
        Request(requests::raiseParameterEarly(parameter), std::move(done));
    }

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
