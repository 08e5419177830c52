#include "game/server/wardrobe.h"

#include "game/catalogue/GameCatalogue.h"
#include "game/server/PlayerGoods.h"

namespace tess {

namespace {

// A look brings its skin. A player who has its skin, and its headwear from another look, needn't buy it.
void takeParts(PlayerGoods& goods, const List<Asset<AppearanceDescObj>>& looksOfCharacter) {
    List<int>&has = goods.hasAppearance, &skinsOwned = goods.playerSkins;
    has[looksOfCharacter[0]->id] = 1;    // the first appearance comes with the character
    for (const Asset<AppearanceDescObj>& look : looksOfCharacter) {
        if (has[look->id]) skinsOwned[look->skin->id] = 1;
    }
    for (const Asset<AppearanceDescObj>& look : looksOfCharacter) {
        const bool hasHeadwear = std::ranges::any_of(looksOfCharacter, [&](const Asset<AppearanceDescObj>& other) {
            return has[other->id] && other->dress == look->dress;
        });
        if (hasHeadwear && skinsOwned[look->skin->id]) has[look->id] = 1;
    }
}

}

void dressCharacters(PlayerGoods& goods, const GameCatalogue& catalogue) {
    for (const Asset<CharacterParamsObj>& character : catalogue.characters) {
        const int id = character->id;
        const auto look = static_cast<size_t>(goods.appearance[id]);
        const AppearanceDescObj& worn = *character->appearanceObj[look < character->appearanceObj.size() ? look : 0];
        takeParts(goods, character->appearanceObj);
        goods.numSkinsCharacters[id] = goods.boughtSkins[id] >= 0 ? goods.boughtSkins[id] : worn.skin->id;
        goods.numClothesCharacters[id][0] = worn.dress->id;
        CardProgress& own = goods.usedCard[id][0];
        own = CardProgress(character->startedCard->id, goods.characterLvl[id]);    // has the character's level
    }
}

void wearSkin(PlayerGoods& goods, const GameCatalogue& catalogue, int skin) {
    const bool isKnown = skin >= 0 && static_cast<size_t>(skin) < catalogue.skins.size();
    const int wearer = isKnown ? catalogue.skins[skin]->forCharacter : -1, character = wearer >= 0 ? wearer : skin;
    const List<int>& owned = goods.playerCharacters;
    if (character < 0 || static_cast<size_t>(character) >= owned.size() || !owned[character]) return;
    goods.playerCharacter = character;
    if (goods.playerSkins[skin]) goods.boughtSkins[character] = skin;
    dressCharacters(goods, catalogue);
}

}
