#pragma once

#include "engine/base/Clock.h"
#include "engine/base/List.h"
#include "game/catalogue/CardProgress.h"
#include "game/catalogue/FastInventar.h"
#include "game/core/IntMap.h"

#include <cstdint>

namespace tess {

// The player's possessions by catalogue number. The tables are longer than the catalogues.
struct PlayerGoods {
    static constexpr int characterLimit = 32, itemLimit = 160, weaponLimit = 100, specLimit = 20, clothesLimit = 180,
                         weaponSkinLimit = 128;
    static constexpr int clothesPlaces = 7, cardSlots = 4, characterTopLevel = 9;

    int playerCharacter = 0;    // −1 until a new player has chosen a character
    List<int> playerCharacters = List<int>(characterLimit);
    List<int> playerSkins = List<int>(characterLimit);
    List<int> numSkinsCharacters = List<int>(characterLimit);    // the skin that each character wears
    List<int> boughtSkins = List<int>(characterLimit, -1);       // bought skins that replace the skin of the appearance
    List<List<int>> numClothesCharacters = List<List<int>>(characterLimit, List<int>(clothesPlaces, -1));
    List<int> characterXp = List<int>(characterLimit), characterLvl = List<int>(characterLimit);
    List<int> appearance = List<int>(characterLimit);       // the appearance that each character wears
    List<int> hasAppearance = List<int>(characterLimit);    // owned appearances by their number

    List<List<CardProgress>> usedCard = List<List<CardProgress>>(characterLimit, List<CardProgress>(cardSlots));
    List<CardProgress> cards;

    int inventarItemsLength = itemLimit;
    List<int> inventarItems = List<int>(itemLimit);
    // The time until which a thing is owned, on the game clock. 1: for ever; 0 or less: not owned.
    List<int64_t> inventarWeapons = List<int64_t>(weaponLimit);
    List<int> inventarSpecItems = List<int>(specLimit);
    List<int> weaponsSkin = List<int>(weaponSkinLimit);
    List<int> weaponsCurrentSkin = List<int>(weaponSkinLimit, -1);    // the skin that each weapon wears
    List<int> playerIsClothes = List<int>(clothesLimit);
    List<int> playerClothes = List<int>(clothesLimit, -1);

    int playerHealth = 0, playerArmor = 0, playerSpeed = 0, playerDefend = 0;    // upgrades that were bought
    List<int> ammunitionLevels = List<int>(12);    // bought levels of starting ammunition, by BulletGroup

    List<FastInventarCnt> arrivals;    // bought things that the player hasn't seen yet

    IntHash weaponUnlock, itemUnlock, specUnlock, missionUnlock;    // things that were unlocked before their level

    // Answers for the current moment, since rented things expire.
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
