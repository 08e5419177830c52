#pragma once

#include "game/catalogue/CharacterParamsObj.h"
#include "game/catalogue/FastInventar.h"
#include "game/catalogue/WSkinDescObj.h"
#include "game/core/AssetLoader.h"

namespace tess {

class Json;
struct ServerTime;
struct SignedAnswer;

// Achievements of a round that bring a bonus.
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

// The catalogues, in which the number of a thing is its index, and the quick inventory with the slots that the player takes
// into battle. This component also receives the answers to purchases.
class InventoryScript : public Component {
    COMPONENT(InventoryScript, Component)

public:
    InventoryScript();

    // Catalogues
    List<Asset<ItemDescObj>> itemDesc, specItemDesc;
    List<Asset<CharacterParamsObj>> characters;
    List<Asset<AppearanceDescObj>> appearance;
    List<Asset<SkinDescObj>> skins;
    List<Asset<Material>> dyes;    // first the dyes of the red and the blue side, then the colours of plain skins
    int wearerOf(int skin, int person) const;    // each player wears a plain skin in a colour of his own
    List<Asset<DressDescObj>> dressItems;
    List<Asset<CardsParamObj>> cardParams;
    List<Asset<WSkinDescObj>> weaponSkins;
    List<Asset<WeaponParamsObj>> weaponParams;
    static const WeaponParamsObj* findWeapon(int number);    // null without catalogues, and for a number that no weapon has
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
    // The bones to which clothes are attached. An empty name means that no clothes are shown at that place.
    List<std::string> clothesTransforms{"Rig Head",       "Rig R Hand", "Rig L Hand", "Rig R UpperArm",
                                        "Rig L UpperArm", "Rig R Foot", "Rig L Foot", "Rig Spine3",
                                        "Rig Spine3",     "Rig Head",   "",           "Rig Head"};

    AssetLoader<Template> gameItemsGO, charWeaponsGO;    // by number, from any loaded pack
    bool isReady = false;                                // the menu pack is loaded
    void onAssetsLoaded(int);

    // The quick inventory. Slot 0 holds the melee weapon.
    static constexpr size_t quickSlots = 11, weaponSlots = 3;
    List<FastInventar> fastInventar = List<FastInventar>(quickSlots);
    // The weapons with which the player begins a battle as a human: his own ones, in empty slots those of his appearance,
    // and a pistol when no gun is among them.
    List<FastInventar> weaponsForBattle(int character) const;
    static constexpr size_t firstGun = 1;
    List<FastInventar> ownWeapons() const;
    void lendWeapons(List<FastInventar>& carried, int character, int look, size_t most = firstGun + 1) const;
    void lendGun(List<FastInventar>& carried) const;
    bool isGun(const FastInventar& thing) const;
    int placeOfBestGun(const List<FastInventar>& places) const;    // −1 when there is no gun
    bool isPaintFor(int skin, int weapon) const;
    int chosenPaint(int weapon) const;          // −1: the original look
    int putToFastInvetar(FastInventar item);    // returns the slot; 0 also when all are full
    void carryNewWeapon(int weapon);            // in the player's own quick inventory, if a place is free there
    bool resetInventory();                      // drops things that the player no longer owns; true when there were any
    bool checkDublicate(List<FastInventar>& slots) const;    // removes the chosen item; true when it wasn't there
    void takeQuickInventory(const Json& saved);

    // Possessions
    int UseItem(int item);
    void GiveItem(FastInventar item, int count);    // count: pieces, or days; −1: a weapon for good
    void giveItem(int item, int count);             // requests the item from the server
    void takeOwned(const Json& owned);              // takes over all possessions, by the numbers of their requests
    void dressCharacters();                         // applies the appearances of the profile
    void wearSkin(int skin);                        // selects the character with this skin, if the player owns him
    void applyAmmunition();                         // applies the bought levels of starting ammunition

    // Conditions for buying
    bool canBuy(FastInventar item) const;        // unlocked, or the player has reached its level
    bool needUnlock(FastInventar item) const;    // an earlier item of the same page can't be bought yet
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

    // Selection. The pages of the menu keep their own, and set only chosenSkin here.
    int clothesTypeNum = 0;
    int inventoryPageType() const { return inventoryPageType_; }
    void setInventoryPageType(int type);
    FastInventar selectedInventarItem, chosenInventarItem;
    int chosenSkin = 0;
    List<int> tempClothes = List<int>(32);    // the clothes that the player tries on
    std::string tempClothesStr() const;

protected:
    void created() override;
    void start() override;
    void destroyed() override;

private:
    // Puts a weapon into a free place of its kind. Returns the place, −1 when there is none.
    int putIntoFreePlace(List<FastInventar>& places, const FastInventar& weapon) const;
    void takeWeapons(const List<int64_t>& ends, const ServerTime& now);    // all weapons of the player, and carries new ones
    static void takeParts(const List<Asset<AppearanceDescObj>>& looks);    // of one character
    void onBuyVIP(const std::string& answer);
    ServerTime takeMoneyAndTime(const SignedAnswer& answer);

    int inventoryPageType_ = 0;
    List<int> ammunitionLevels_ = List<int>(12);    // by BulletGroup
};

}
