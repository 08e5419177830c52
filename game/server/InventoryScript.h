#pragma once

#include "game/catalogue/CharacterParamsObj.h"
#include "game/catalogue/FastInventar.h"
#include "game/catalogue/WSkinDescObj.h"
#include "game/core/AssetLoader.h"

namespace tess {

class Json;
struct ServerTime;
struct SignedAnswer;

// What is earned in a round, and how often.
enum class BonusVariableType {
    kills,
    headshots,
    saves,
    nearFights,
    selfKill,
    explosions,
    grenades,
    winnerTeam,
    firstPlace,
    secondPlace,
    thirdPlace,
    capturedTheFlag,
    missionComplited,
    placedItem,
    transportKilled,
    survivalWave,
    zombieKill,
    zombieExplosion,
    demonKilled,
    cubesPlaced,
    mecanismPlaced
};
EnumNames enumNames(BonusVariableType);

// The catalogues, in which a thing's number is its place, and the quick inventory: the slots that the player takes into
// battle. It also hears the answers to purchases.
class InventoryScript : public Component {
    COMPONENT(InventoryScript, Component)

public:
    InventoryScript();

    // Catalogues
    List<Asset<ItemDescObj>> itemDesc, specItemDesc;
    List<Asset<CharacterParamsObj>> characters;
    List<Asset<AppearanceDescObj>> appearance;
    List<Asset<SkinDescObj>> skins;
    List<Asset<Material>> dyes;    // of the red side, of the blue side, then those that plain skins come in
    int wearerOf(int skin, int person) const;    // whoever has a plain skin wears it in colours of his own
    List<Asset<DressDescObj>> dressItems;
    List<Asset<CardsParamObj>> cardParams;
    List<Asset<WSkinDescObj>> weaponSkins;
    List<Asset<WeaponParamsObj>> weaponParams;
    struct BonusParams {
        std::string name;
        int experience = 0;
        int bonusesCount = 0;
        BonusVariableType bonusVariable = BonusVariableType::kills;
        int needForGetBonus = 1;
        static void describe(Describe<BonusParams>& bonus);
    };
    List<BonusParams> bonusParams;
    List<Color> rarityColorCards, rarityColorChar, restructionColor;
    // The bones of the places where clothes hang; nothing hangs where there is none.
    List<std::string> clothesTransforms{"Rig Head",   "Rig R Hand", "Rig L Hand", "Rig R UpperArm", "Rig L UpperArm",
                                        "Rig R Foot", "Rig L Foot", "Rig Spine3", "Rig Spine3",     "Rig Head",
                                        "",           "Rig Head"};

    AssetLoader<Template> gameItemsGO, charWeaponsGO;    // by number, from whatever pack has arrived
    bool isReady = false;                                // the menu pack is there
    void onAssetsLoaded(int);

    // The quick inventory. Slot 0 is for close quarters.
    static constexpr size_t quickSlots = 11, weaponSlots = 3;
    List<FastInventar> fastInventar = List<FastInventar>(quickSlots);
    // What the player begins a battle among people with: his own weapons, what his look lends him where there are none, and
    // a pistol when there is no gun among them.
    List<FastInventar> weaponsForBattle(int character) const;
    static constexpr size_t firstGun = 1;
    List<FastInventar> ownWeapons() const;
    void lendWeapons(List<FastInventar>& carried, int character, int look, size_t most = firstGun + 1) const;
    void lendGun(List<FastInventar>& carried) const;
    bool isGun(const FastInventar& thing) const;
    int placeOfBestGun(const List<FastInventar>& places) const;    // −1 when there is no gun
    bool isPaintFor(int skin, int weapon) const;
    int chosenPaint(int weapon) const;    // −1: it looks as it was made
    int putToFastInvetar(FastInventar item);                 // its slot; 0 also when all are full
    bool resetInventory();                                   // drops what is no longer owned; true when there was any
    bool checkDublicate(List<FastInventar>& slots) const;    // takes the chosen item out; true when it wasn't there
    void takeQuickInventory(const Json& saved);

    // What is owned
    int UseItem(int item);
    void GiveItem(FastInventar item, int count);    // weapons and rented things for so many days, weapons for ever by −1
    void giveItem(int item, int count);             // asks the server for it
    void takeOwned(const Json& owned);              // what was bought, by the numbers of the requests
    void dressCharacters();                         // in the looks that the profile says
    void wearSkin(int skin);                        // selects the character whose skin it is, if the player has him
    void applyAmmunition();                         // bought levels of what weapons start with

    // What may be bought
    bool canBuy(FastInventar item) const;        // unlocked, or its level is reached
    bool needUnlock(FastInventar item) const;    // something before it on the same page can't be bought yet
    int needLevel(FastInventar item) const;
    int needLevelPrice(int level) const { return level * 1000; }

    // Answers to purchases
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

    // What the menus show and have selected
    int clothesTypeNum = 0;
    int inventoryPageType() const { return inventoryPageType_; }
    void setInventoryPageType(int type);
    FastInventar selectedInventarItem, chosenInventarItem;
    int chosenSkin = 0;
    List<int> tempClothes = List<int>(32);    // being tried on
    std::string tempClothesStr() const;

protected:
    void created() override;
    void start() override;
    void destroyed() override;

private:
    // Puts a weapon into a free place of its kind. Returns the place, −1 when there is none.
    int putIntoFreePlace(List<FastInventar>& places, const FastInventar& weapon) const;
    void carryNewWeapon(int weapon);    // in the player's own quick inventory, if a place is free there
    void onBuyVIP(const std::string& answer);
    ServerTime takeMoneyAndTime(const SignedAnswer& answer);

    int inventoryPageType_ = 0;
    List<int> ammunitionLevels_ = List<int>(12);    // by BulletGroup
};

}
