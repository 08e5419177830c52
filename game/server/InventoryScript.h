#pragma once

#include "game/catalogue/GameCatalogue.h"
#include "game/core/AssetLoader.h"
#include "game/server/QuickInventory.h"

namespace tess {

class Json;

// The catalogue and the player's quick inventory, for all scenes. Messages about purchases arrive here, too; purchases.h books
// them.
class InventoryScript : public Component, public GameCatalogue, public QuickInventory {
    COMPONENT(InventoryScript, Component)

public:
    InventoryScript();

    static const WeaponParamsObj* findWeapon(int number);    // null without a catalogue, and for a number that no weapon has
    AssetLoader<Template> gameItemsGO, charWeaponsGO;        // by number, from any loaded pack
    bool isReady = false;                                    // the menu pack is loaded
    void onAssetsLoaded(int);

    // The quick inventory of the profile, which the server keeps
    int putToFastInvetar(FastInventar item);     // returns the slot; 0 also when all are full
    void carryNew(const FastInventar& thing);
    List<FastInventar> placeless;                // new things for which no place was free; the menu tells the player, and empties it
    bool resetInventory();                       // drops things that the player no longer owns; true when there were any
    void takeQuickInventory(const Json& saved);
    int UseItem(int item);

    // The look of things
    int wearerOf(int skin, int person) const;    // each player wears a plain skin in a colour of his own
    int chosenPaint(int weapon) const;           // −1: the original look

    // Conditions for buying
    bool canBuy(FastInventar item) const;        // unlocked, or the player has reached its level
    bool needUnlock(FastInventar item) const;    // an earlier item of the same page can't be bought yet
    int needLevelPrice(int level) const { return level * 1000; }

    // Gifts
    void GiveItem(FastInventar item, int count);    // count: pieces, or days; −1: a weapon for good
    void giveItem(int item, int count);             // requests the item from the server

    // Answers to purchases. Each is booked into the profile, and all open pages hear of it.
    void BuyItemDone(const std::string& answer);
    void BuyWeaponDone(const std::string& answer);
    void BuySpecItemDone(const std::string& answer);
    void BuySkinDone(const std::string& answer);
    void BuyClothesDone(const std::string& answer);
    void BuyBulletsDone(const std::string& answer);
    void UpgradeParamDone(const std::string& answer);
    void BuyVIPDone();
    void PaymentAnswer();
    void PackAnswer();
    void BuyPackDone(const std::string& answer);
    void UseWeaponSkinDone();
    void GoldToMoneyDone(const std::string& answer);

protected:
    void created() override;
    void start() override;
    void destroyed() override;

private:
    void onBuyVIP(const std::string& answer);
};

}
