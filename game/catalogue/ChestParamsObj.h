#pragma once

#include "game/catalogue/CharacterParamsObj.h"

namespace tess {

// A chest or a deck of cards. It gives money, and with some luck a character; otherwise it gives cards.
class ChestParamsObj : public ItemDescObj {
    RECORD(ChestParamsObj, ItemDescObj)

public:
    struct CharacterStruct {
        Asset<CharacterParamsObj> character;
        float chans = 0;    // percent
        static void describe(Describe<CharacterStruct>& character);
    };

    int Type = static_cast<int>(InventarType::items);    // the InventarType as which the chest is sold
    int numClose = 2;                                    // number of cards
    List<int> money;                                     // the amounts of which one is drawn
    List<CharacterStruct> charactersStruct;
    cardsTypeRarity rarity = cardsTypeRarity::Common;
    int commonChance = 70, rareChance = 25, legendaryChance = 4;    // of each card, percent
};

inline constexpr int commonChest = 17, rareChest = 18, legendaryChest = 19;    // numbers in the catalogue of items

// The things that the player has found in a chest: a character, or else coins and cards.
struct ChestContent {
    int money = 0;
    int rarity = 0;    // of the chest
    int character = -1;
    List<int> cards{};
};

}
