#pragma once

#include "game/core/AssetLoader.h"
#include "game/server/AssetsScript2.h"

#include <map>

namespace tess {

class Material;

// Variants of a skin: for zombies, for humans in the original colours, and from `dyed` on in the inventory's `dyes`.
namespace wearer {
constexpr int zombies = 0, people = 1, dyed = 2;
}

// Pictures, templates and materials by catalogue number. They stay available for the whole run.
class ResourceManager {
public:
    // Pictures of the menu pack. They stay when the pack is unloaded.
    Textures gameItemsTex, specItemsInvTex;
    List<Asset<Material>> RankTex;
    Textures bonusTex;
    Asset<Texture> frags, kills, mission;
    Textures cardIconTex, charactersIcons, recruitIcons, charactersSkillIcons, inventarSkinsTex, inventarClothesHeadTex,
        specificationsIco, dolarsIco;
    bool minASS2 = false;    // the menu pack has been loaded once

    // Assets that the catalogues refer to, from any loaded bundle.
    static Asset<Template> getWeaponGo(int index);
    static Asset<Template> getCharDressGO(int index);
    static Asset<Material> getWeaponSkin(int index);
    static Asset<Material> getCharSkinZombie(int index);
    static Asset<Material> getCharSkinPeople(int index);
    AssetLoader<Template> charWeaponsGO{getWeaponGo}, playerDress{getCharDressGO};
    AssetLoader<Material> weaponSkins{getWeaponSkin}, playerMaterial{getCharSkinZombie},
        playerMaterialBlue{getCharSkinPeople};

    void loadWeapons();    // loads all weapons, so that no battle waits for one

    Asset<Material> playerSkin(int skin, int wearer);    // humans have a variant of their own if the skin has one

    Asset<Texture> portraitOf(int character) const;    // as this player sees him; empty before the menu pack is loaded

    // The badge of a rating; empty before the menu pack is loaded.
    Asset<Material> ligaMatForRating(int rating) const;
    Asset<Texture> ligaTexForRating(int rating) const;

    void takeMenuPictures(const AssetsScript2& pack);
    // Unloads the menu pack while a battle loads.
    void UnloadASS2();

private:
    std::map<std::pair<int, int>, Asset<Material>> dyed_;    // by skin and wearer
};

}
