#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/base/List.h"
#include "engine/scene/Template.h"

namespace tess {

class AudioClip;
class Texture;

using Textures = List<Asset<Texture>>;
using Templates = List<Asset<Template>>;

// Objects that are made from asset bundles and stay. Through its slot in Tess, each pack gives the whole client its
// pictures, templates or sounds. The names of packs begin with "Assets".
class AssetBase : public Component {
    COMPONENT(AssetBase, Component)

protected:
    void created() override;    // keeps the object over scene changes
};

// A pack that only keeps its assets loaded.
class AssetPack : public AssetBase {
    COMPONENT(AssetPack, AssetBase)

public:
    List<Asset<Resource>> resources;
};

// Objects of a battle.
class AssetsScript3 : public AssetBase {
    COMPONENT(AssetsScript3, AssetBase)

public:
    Templates gameItemsGO, specItemsGO;    // by item number
    Asset<Texture> darkness, rifleAimTex, underWaterTex;
    Templates sparksGroundBullet;
    Asset<Template> bloodSplash, meatSplash, bloodGibs;
    Templates bloodSplashFromBullets, networkTemplates;
    Textures playerRIPTex;
    Asset<Template> flagCapturedEffect;
    Asset<Texture> flagTexture, flagPointerTexture, flagCapturedTexture;
    Templates SkillInstantiate;
    Asset<Texture> bonusesBackground;

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

// Sounds.
class AssetBundle4 : public AssetBase {
    COMPONENT(AssetBundle4, AssetBase)

public:
    List<Asset<AudioClip>> bulletImpactSounds, painSounds, pickupSounds, mountSounds, kickSounds, waveSounds;
    Asset<Template> soundTemplate;    // an object that plays one clip and returns to the pool
    List<Asset<AudioClip>> footStep;
    Asset<AudioClip> damageSound;
    List<Asset<AudioClip>> zombieSounds, winerSounds;
    Asset<AudioClip> openLuke;

protected:
    void created() override;
    void destroyed() override;
};

// Avatars.
class AssetBundle5 : public AssetBase {
    COMPONENT(AssetBundle5, AssetBase)

public:
    Templates networkTemplates;
    Asset<Template> playerModel;    // avatar of a battle
    Asset<Template> figure;         // the same body for menus, with only its looks

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

// Projectiles that are the same for all players.
class AssetsScript6 : public AssetBase {
    COMPONENT(AssetsScript6, AssetBase)

public:
    Templates networkTemplates;

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

// Monsters.
class AssetsScript7 : public AssetBase {
    COMPONENT(AssetsScript7, AssetBase)

public:
    Templates networkTemplates;

protected:
    void start() override;
};

}
