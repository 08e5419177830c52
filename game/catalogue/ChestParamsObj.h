#pragma once

#include "game/catalogue/CharacterParamsObj.h"

namespace tess {

// A chest, or a deck of cards: money, perhaps a character, else cards.
class ChestParamsObj : public ItemDescObj {
    RECORD(ChestParamsObj, ItemDescObj)

public:
    struct CharacterStruct {
        Asset<CharacterParamsObj> character;
        float chans = 0;    // percent
        static void describe(Describe<CharacterStruct>& character);
    };

    int Type = static_cast<int>(InventarType::items);    // as what it is bought
    int numClose = 2;                                    // cards
    List<int> money;                                     // one of these amounts
    List<CharacterStruct> charactersStruct;
    cardsTypeRarity rarity = cardsTypeRarity::Common;
    int commonChance = 70, rareChance = 25, legendaryChance = 4;    // of each card, percent
};

}
