#pragma once

#include "game/core/AssetLoader.h"
#include "game/server/AssetsScript2.h"

#include <map>

namespace tess {

class Material;

// Who wears a skin: zombies, people in its own colours, or people in one of the inventory's `dyes`, from `dyed` on.
namespace wearer {
constexpr int zombies = 0, people = 1, dyed = 2;
}

// Pictures, templates and materials by catalogue number, for the whole run.
class ResourceManager {
public:
    // From the menu pack; they stay when it is gone.
    Textures gameItemsTex, specItemsInvTex;
    List<Asset<Material>> RankTex;
    Textures bonusTex;
    Asset<Texture> frags, kills, mission;
    Textures cardIconTex, charactersIcons, recruitIcons, charactersSkillIcons, inventarSkinsTex, inventarClothesHeadTex, specificationsIco,
        dolarsIco;
    bool minASS2 = false;    // the menu pack has been there

    // By the references of the catalogues, from whatever bundle holds them.
    static Asset<Template> getWeaponGo(int index);
    static Asset<Template> getCharDressGO(int index);
    static Asset<Material> getWeaponSkin(int index);
    static Asset<Material> getCharSkinZombie(int index);
    static Asset<Material> getCharSkinPeople(int index);
    AssetLoader<Template> charWeaponsGO{getWeaponGo}, playerDress{getCharDressGO};
    AssetLoader<Material> weaponSkins{getWeaponSkin}, playerMaterial{getCharSkinZombie},
        playerMaterialBlue{getCharSkinPeople};

    void loadWeapons();    // all of them, so that nobody waits for one in a battle

    Asset<Material> playerSkin(int skin, int wearer);    // people have skins of their own where there are any

    Asset<Texture> portraitOf(int character) const;    // as the player sees him; none before the menu pack has come

    // The badge of a rating; none before the menu pack has come.
    Asset<Material> ligaMatForRating(int rating) const;
    Asset<Texture> ligaTexForRating(int rating) const;

    void takeMenuPictures(const AssetsScript2& pack);
    // Lets the menu pack go when a battle loads.
    void UnloadASS2();

private:
    std::map<std::pair<int, int>, Asset<Material>> dyed_;    // by skin and wearer
};

}
