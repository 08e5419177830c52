#pragma once

namespace tess {

struct GameCatalogue;
struct PlayerGoods;

// Gives each character the skin, the clothes and the card that belong to its appearance.
void dressCharacters(PlayerGoods& goods, const GameCatalogue& catalogue);

// Selects the character with this skin, if the player owns the character.
void wearSkin(PlayerGoods& goods, const GameCatalogue& catalogue, int skin);

}
