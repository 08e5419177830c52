#include "game/core/ResourceManager.h"

#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/server/ServerScript.h"

namespace tess {

void ResourceManager::takeMenuPictures(const AssetsScript2& pack) {
    gameItemsTex = pack.gameItemsTex;
    specItemsInvTex = pack.specItemsInvTex;
    RankTex = pack.RankTex;
    bonusTex = pack.bonusTex;
    frags = pack.frags;
    kills = pack.kills;
    mission = pack.mission;
    cardIconTex = pack.cardIconTex;
    charactersIcons = pack.charactersIcons;
    charactersSkillIcons = pack.charactersSkillIcons;
    inventarSkinsTex = pack.inventarSkinsTex;
    inventarClothesHeadTex = pack.inventarClothesHeadTex;
    specificationsIco = pack.specificationsIco;
    dolarsIco = pack.dolarsIco;
    minASS2 = true;
}

void ResourceManager::UnloadASS2() {
    if (!Tess::ASS2) return;
    inventarSkinsTex.clear();
    inventarClothesHeadTex.clear();
    destroy(Tess::ASS2->owner());
    Tess::ASS2 = nullptr;
    Tess::SS->bundles.Unload("Assets2");
    releaseUnusedAssets();
}

}
