#pragma once

#include "game/core/packs.h"

namespace tess {

// Pictures, templates and materials by catalogue number, for the whole run.
class ResourceManager {
public:
    // From the menu pack; they stay when it is gone.
    Textures gameItemsTex, specItemsInvTex;
    List<Asset<Material>> RankTex;
    Textures bonusTex;
    Asset<Texture> frags, kills, mission;
    Textures cardIconTex, charactersIcons, charactersSkillIcons, inventarSkinsTex, inventarClothesHeadTex, specificationsIco, dolarsIco;
    bool minASS2 = false;    // the menu pack has been there

    void takeMenuPictures(const AssetsScript2& pack);
    // Lets the menu pack go when a battle loads.
    void UnloadASS2();
};

}
