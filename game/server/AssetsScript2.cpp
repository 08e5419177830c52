/*
 * Ties the menu pictures to the names under which they are described, and makes the pack reachable
 * through Tess::ASS2 from its creation until its destruction. On creation the pack also hands
 * itself to the resource manager.
 */
#include "game/server/AssetsScript2.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "game/core/Tess.h"
#include "game/server/ResourceManager.h"

namespace tess {

// Each text repeats the name of its member. A picture list added to the class needs an entry here
// too, or the description doesn't include it.
void AssetsScript2::describe(Describe<AssetsScript2>& pack) {
    pack.field("gameItemsTex", &AssetsScript2::gameItemsTex)
        .field("specItemsInvTex", &AssetsScript2::specItemsInvTex)
        .field("RankTex", &AssetsScript2::RankTex)
        .field("inventarBulletsTex", &AssetsScript2::inventarBulletsTex)
        .field("bonusTex", &AssetsScript2::bonusTex)
        .field("frags", &AssetsScript2::frags)
        .field("kills", &AssetsScript2::kills)
        .field("mission", &AssetsScript2::mission)
        .field("ChestRarityTex", &AssetsScript2::ChestRarityTex)
        .field("cardIconTex", &AssetsScript2::cardIconTex)
        .field("charactersIcons", &AssetsScript2::charactersIcons)
        .field("recruitIcons", &AssetsScript2::recruitIcons)
        .field("charactersSkillIcons", &AssetsScript2::charactersSkillIcons)
        .field("inventarSkinsTex", &AssetsScript2::inventarSkinsTex)
        .field("inventarClothesHeadTex", &AssetsScript2::inventarClothesHeadTex)
        .field("dolarsIco", &AssetsScript2::dolarsIco)
        .field("specificationsIco", &AssetsScript2::specificationsIco);
}

// The base class goes first, and the global is set before the resource manager is called, so code
// reached from there already finds this pack.
void AssetsScript2::created() {
    AssetBase::created();
    Tess::ASS2 = *this;
    Tess::RM().takeMenuPictures(*this);
}
void AssetsScript2::destroyed() { Tess::release(Tess::ASS2, *this); }

}
