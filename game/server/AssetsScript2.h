#pragma once

#include "game/core/packs.h"

namespace tess {

class Material;

// Pictures of the menus.
class AssetsScript2 : public AssetBase {
    COMPONENT(AssetsScript2, AssetBase)

public:
    Textures gameItemsTex, specItemsInvTex;
    List<Asset<Material>> RankTex;    // badges of the leagues
    Textures inventarBulletsTex, bonusTex;
    Asset<Texture> frags, kills, mission;
    Textures ChestRarityTex, cardIconTex, charactersIcons, charactersSkillIcons, inventarSkinsTex, inventarClothesHeadTex,
        dolarsIco, specificationsIco;
    Textures recruitIcons;    // portraits of the Recruit, one for each of its dyes

protected:
    void created() override;
    void destroyed() override;
};

}
