#pragma once

#include "engine/base/Clock.h"
#include "engine/base/List.h"
#include "game/catalogue/CardProgress.h"
#include "game/catalogue/FastInventar.h"
#include "game/core/IntMap.h"

#include <cstdint>

namespace tess {

// What the player owns, by catalogue number. The tables are longer than the catalogues.
struct PlayerGoods {
    static constexpr int characterLimit = 32, itemLimit = 160, weaponLimit = 100, specLimit = 20, clothesLimit = 180,
                         weaponSkinLimit = 128;
    static constexpr int clothesPlaces = 7, cardSlots = 4, characterTopLevel = 9;

    int playerCharacter = 0;    // −1 until a new player has chosen one
    List<int> playerCharacters = List<int>(characterLimit);
    List<int> playerSkins = List<int>(characterLimit);
    List<int> numSkinsCharacters = List<int>(characterLimit);    // the skin that each character wears
    List<int> boughtSkins = List<int>(characterLimit, -1);       // instead of that of his look
    List<List<int>> numClothesCharacters = List<List<int>>(characterLimit, List<int>(clothesPlaces, -1));
    List<int> characterXp = List<int>(characterLimit), characterLvl = List<int>(characterLimit);
    List<int> appearance = List<int>(characterLimit);       // which of his looks each character wears
    List<int> hasAppearance = List<int>(characterLimit);    // by the look's own number

    List<List<CardProgress>> usedCard = List<List<CardProgress>>(characterLimit, List<CardProgress>(cardSlots));
    List<CardProgress> cards;

    int inventarItemsLength = itemLimit;
    List<int> inventarItems = List<int>(itemLimit);
    // Until when, on the game clock; 1 is for ever, 0 or less not at all.
    List<int64_t> inventarWeapons = List<int64_t>(weaponLimit);
    List<int> inventarSpecItems = List<int>(specLimit);
    List<int> weaponsSkin = List<int>(weaponSkinLimit);
    List<int> weaponsCurrentSkin = List<int>(weaponSkinLimit, -1);    // by weapon
    List<int> playerIsClothes = List<int>(clothesLimit);
    List<int> playerClothes = List<int>(clothesLimit, -1);

    int playerHealth = 0, playerArmor = 0, playerSpeed = 0, playerDefend = 0;    // steps bought

    List<FastInventarCnt> arrivals;    // paid for and not shown to the player yet

    IntHash weaponUnlock, itemUnlock, specUnlock, missionUnlock;    // before their level

    // At this moment: what was rented runs out by itself.
    bool hasWeapon(int weapon) const { return isRunning(inventarWeapons, weapon); }
    bool hasSpecial(int item) const { return isRunning(inventarSpecItems, item); }

    // The selected character, or the first one while none is selected.
    int shownCharacter() const { return playerCharacter >= 0 && playerCharacter < characterLimit ? playerCharacter : 0; }

private:
    static bool isRunning(const auto& ends, int number) {
        constexpr int forEver = 1;
        if (number < 0 || static_cast<size_t>(number) >= ends.size()) return false;
        const int64_t end = ends[static_cast<size_t>(number)];
        return end == forEver || static_cast<double>(end) > static_cast<double>(gameTime());
    }
};

}
