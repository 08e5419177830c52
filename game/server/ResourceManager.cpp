/*
 * Finds the assets behind catalogue numbers and holds the menu pack's pictures for the time when
 * the pack itself is gone. The static getters read a record from Tess::IS, so the inventory must
 * exist first; the header gives them to the AssetLoader members, and playerSkin() builds on two of
 * these. takeMenuPictures() fills the lists that the badge and portrait lookups read.
 */
#include "game/server/ResourceManager.h"

#include "engine/assets/Bundle.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/dyes.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

namespace tess {

namespace {

// Loads the asset that a field of a catalogue's record refers to. Empty when the record or the asset doesn't exist.
template<class T, class Record, class Reference, class Owner>
Asset<T> load(const List<Asset<Record>>& catalogue, int index, Reference Owner::* reference) {
    if (index < 0 || static_cast<size_t>(index) >= catalogue.size()) return {};
    const std::string& path = (*catalogue[index].*reference).path;
    if (path.empty()) return {};
    // The bundles come first; the search by path is the fallback when they give nothing or while
    // there is no ServerScript.
    if (Asset<T> arrived = Tess::SS ? Tess::SS->bundles.LoadAsset<T>(path) : nullptr) return arrived;
    return findAsset<T>(path);
}

}

ResourceManager& Tess::RM() {
    // The object is never deleted, so no destructor releases its assets while the program exits.
    static ResourceManager& manager = *new ResourceManager;
    return manager;
}

Asset<Template> ResourceManager::getWeaponGo(int index) {
    return load<Template>(Tess::IS->weaponParams, index, &WeaponParamsObj::go);
}
Asset<Template> ResourceManager::getCharDressGO(int index) {
    return load<Template>(Tess::IS->dressItems, index, &DressDescObj::go);
}
Asset<Material> ResourceManager::getWeaponSkin(int index) {
    return load<Material>(Tess::IS->weaponSkins, index, &WSkinDescObj::material);
}
Asset<Material> ResourceManager::getCharSkinZombie(int index) {
    return load<Material>(Tess::IS->skins, index, &SkinDescObj::go);
}
Asset<Material> ResourceManager::getCharSkinPeople(int index) {
    return load<Material>(Tess::IS->skins, index, &SkinDescObj::goBlue);
}

void ResourceManager::loadWeapons() {
    for (size_t weapon = 0; weapon < Tess::IS->weaponParams.size(); ++weapon) charWeaponsGO[static_cast<int>(weapon)];
}

// Chooses the human material if the skin has one, otherwise the zombie material, and then dyes it.
// With three dyes, wearers 2 to 4 get dyes 0 to 2, while 0, 1 and 5 get the plain material.
Asset<Material> ResourceManager::playerSkin(int skin, int wearer) {
    Asset<Material> ofPeople = wearer != wearer::zombies ? playerMaterialBlue[skin] : nullptr;
    Asset<Material> plain = ofPeople ? ofPeople : playerMaterial[skin];
    const auto dye = static_cast<size_t>(wearer - wearer::dyed);
    if (!plain || wearer < wearer::dyed || dye >= Tess::IS->dyes.size()) return plain;
    // The reference points into the map, so a dyed material is made once for each pair of skin and
    // wearer. An entry that is still empty is tried again on the next call.
    Asset<Material>& dyed = dyed_[{skin, wearer}];
    if (!dyed) dyed = dyedWith(*Tess::IS->dyes[dye], *plain);
    return dyed;
}

Asset<Material> ResourceManager::ligaMatForRating(int rating) const {
    return RankTex.empty() ? nullptr : RankTex[GameParamsScript::ligaIntForRating(rating)];
}
Asset<Texture> ResourceManager::ligaTexForRating(int rating) const {
    Asset<Material> badge = ligaMatForRating(rating);
    return badge ? badge->texture : nullptr;
}

// The Recruit has a plain skin, whose colours differ from player to player.
Asset<Texture> ResourceManager::portraitOf(int character) const {
    constexpr int recruit = 0;
    if (character < 0 || static_cast<size_t>(character) >= charactersIcons.size()) return {};
    const bool isDyed = character == recruit && !recruitIcons.empty() && Tess::GPS;
    // With 8 icons, player 21 gets icon 21 % 8 = 5, the same one each time.
    return isDyed ? recruitIcons[static_cast<size_t>(Tess::GPS->playerId) % recruitIcons.size()]
                  : charactersIcons[static_cast<size_t>(character)];
}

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
    recruitIcons = pack.recruitIcons;
    charactersSkillIcons = pack.charactersSkillIcons;
    inventarSkinsTex = pack.inventarSkinsTex;
    inventarClothesHeadTex = pack.inventarClothesHeadTex;
    specificationsIco = pack.specificationsIco;
    dolarsIco = pack.dolarsIco;
    // Stays true after UnloadASS2(): it says that the pictures were taken, not that the pack is
    // still there.
    minASS2 = true;
}

void ResourceManager::UnloadASS2() {
    if (!Tess::ASS2) return;
    // Unlike the other pictures, these two lists are given up with the pack and stay empty until
    // takeMenuPictures() runs again.
    inventarSkinsTex.clear();
    inventarClothesHeadTex.clear();
    destroy(Tess::ASS2->owner());
    Tess::ASS2 = nullptr;
    Tess::SS->bundles.Unload("Assets2");
    releaseUnusedAssets();
}

}
