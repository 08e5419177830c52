/*
 * Connects asset packs with the rest of the client. describe() names the fields of a pack,
 * created() keeps its object over scene changes and, for packs with a slot in Tess, stores the
 * pack there. start() then hands the pack's templates to the network list, and destroyed() gives
 * the slot back. A slot can be empty, so users such as BestPlayerRoom test it before they read the
 * pack.
 */
#include "game/core/packs.h"

#include "engine/audio/AudioClip.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"

namespace tess {

void AssetBase::describe(Describe<AssetBase>&) {}
void AssetPack::describe(Describe<AssetPack>& pack) { pack.field("resources", &AssetPack::resources); }

// A pack with its own created() must call this one too, or its object isn't kept when the scene
// changes. AssetPack and AssetsScript7 inherit it as it is.
void AssetBase::created() { world().keep(object()); }

void AssetsScript3::describe(Describe<AssetsScript3>& pack) {
    pack.field("gameItemsGO", &AssetsScript3::gameItemsGO)
        .field("specItemsGO", &AssetsScript3::specItemsGO)
        .field("darkness", &AssetsScript3::darkness)
        .field("rifleAimTex", &AssetsScript3::rifleAimTex)
        .field("underWaterTex", &AssetsScript3::underWaterTex)
        .field("sparksGroundBullet", &AssetsScript3::sparksGroundBullet)
        .field("bloodSplash", &AssetsScript3::bloodSplash)
        .field("meatSplash", &AssetsScript3::meatSplash)
        .field("bloodGibs", &AssetsScript3::bloodGibs)
        .field("bloodSplashFromBullets", &AssetsScript3::bloodSplashFromBullets)
        .field("networkTemplates", &AssetsScript3::networkTemplates)
        .field("playerRIPTex", &AssetsScript3::playerRIPTex)
        .field("flagCapturedEffect", &AssetsScript3::flagCapturedEffect)
        .field("flagTexture", &AssetsScript3::flagTexture)
        .field("flagPointerTexture", &AssetsScript3::flagPointerTexture)
        .field("flagCapturedTexture", &AssetsScript3::flagCapturedTexture)
        .field("SkillInstantiate", &AssetsScript3::SkillInstantiate)
        .field("bonusesBackground", &AssetsScript3::bonusesBackground);
}

void AssetsScript3::created() {
    AssetBase::created();
    // The slot is filled here and not in start(), so the pack can be reached before its templates
    // are registered.
    Tess::ASS3 = *this;
}
// Nothing in destroyed() undoes this: the templates stay in the network list after the pack has
// gone.
void AssetsScript3::start() { addNetworkTemplates(networkTemplates); }
void AssetsScript3::destroyed() { Tess::release(Tess::ASS3, *this); }

void AssetBundle4::describe(Describe<AssetBundle4>& pack) {
    pack.field("bulletImpactSounds", &AssetBundle4::bulletImpactSounds)
        .field("painSounds", &AssetBundle4::painSounds)
        .field("pickupSounds", &AssetBundle4::pickupSounds)
        .field("mountSounds", &AssetBundle4::mountSounds)
        .field("kickSounds", &AssetBundle4::kickSounds)
        .field("waveSounds", &AssetBundle4::waveSounds)
        .field("soundTemplate", &AssetBundle4::soundTemplate)
        .field("footStep", &AssetBundle4::footStep)
        .field("damageSound", &AssetBundle4::damageSound)
        .field("zombieSounds", &AssetBundle4::zombieSounds)
        .field("winerSounds", &AssetBundle4::winerSounds)
        .field("openLuke", &AssetBundle4::openLuke);
}

void AssetBundle4::created() {
    AssetBase::created();
    Tess::ASS4 = *this;
}
// There is no start() in this pack, so soundTemplate doesn't enter the network list.
void AssetBundle4::destroyed() { Tess::release(Tess::ASS4, *this); }

void AssetBundle5::describe(Describe<AssetBundle5>& pack) {
    pack.field("networkTemplates", &AssetBundle5::networkTemplates)
        .field("playerModel", &AssetBundle5::playerModel)
        .field("figure", &AssetBundle5::figure);
}

void AssetBundle5::created() {
    AssetBase::created();
    Tess::ASS5 = *this;
}
void AssetBundle5::start() {
    // The avatar goes in ahead of the list. Since findNetworkTemplate() returns the first template
    // of a name, it is found before one of the same name in networkTemplates. The figure for menus
    // isn't registered here; BestPlayerRoom copies it straight from the slot.
    addNetworkTemplate(playerModel);
    addNetworkTemplates(networkTemplates);
}
void AssetBundle5::destroyed() { Tess::release(Tess::ASS5, *this); }

void AssetsScript6::describe(Describe<AssetsScript6>& pack) {
    pack.field("networkTemplates", &AssetsScript6::networkTemplates);
}

void AssetsScript6::created() {
    AssetBase::created();
    Tess::ASS6 = *this;
}
void AssetsScript6::start() { addNetworkTemplates(networkTemplates); }
void AssetsScript6::destroyed() { Tess::release(Tess::ASS6, *this); }

void AssetsScript7::describe(Describe<AssetsScript7>& pack) {
    pack.field("networkTemplates", &AssetsScript7::networkTemplates);
}
// This pack has no slot in Tess, so it needs no created() or destroyed() of its own. Its templates
// are found by name in the network list.
void AssetsScript7::start() { addNetworkTemplates(networkTemplates); }

}
