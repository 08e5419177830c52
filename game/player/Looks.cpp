#include "game/player/Looks.h"

#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextMesh.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/DeadPawn.h"
#include "game/player/DressScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/WeaponScript.h"

#include <algorithm>

namespace tess {

void Looks::describe(Describe<Looks>& looks) {
    looks.field("skin", &Looks::skin)
        .field("bones", &Looks::bones)
        .field("nameplate", &Looks::textGO)
        .field("rankPlane", &Looks::rankPlane)
        .field("ragdoll", &Looks::ragdoll)
        .field("person", &Looks::person)
        .field("playerClothes", &Looks::playerClothes)
        .method("onAssetsLoaded", &Looks::onAssetsLoaded);
}

void Looks::created() {
    avatar_ = get<PlayerScript>();
    dressScript_ = get<DressScript>();
}

void Looks::lateUpdate() {            // turns the name plate to the local player
    constexpr float near = 5;         // metres: a closer plate looks no larger than from there
    constexpr float beside = 1.8f;    // metres: a closer plate would be behind the clock
    if (!textGO || !textGO->isActive() || !Tess::BCS || !Tess::BCS->ps) return;
    const Transform& camera = Tess::BCS->ps->cameraComp->transform();
    Transform& plate = textGO->transform();
    plate.setRotation(camera.rotation());
    const float distance = glm::distance(camera.position(), plate.position());
    plate.setLocalScale(Vector3(distance < beside ? 0 : std::min(1.f, distance / near)));
}

// Clothes

int Looks::wearer() const {
    if (avatar_->isZombie()) return wearer::zombies;
    const int team = avatar_->team;
    if (rules().traits().choosesSides && (team == 0 || team == 1)) return wearer::dyed + team;
    return Tess::IS ? Tess::IS->wearerOf(avatar_->playerSkin, person) : wearer::people;
}

std::string Looks::dress() const {
    return std::to_string(avatar_->playerSkin) + ';' + std::to_string(wearer()) + ';' + playerClothes;
}

void Looks::PlayerDressSkin(int newSkin, const std::string& clothes, bool always) {
    if (isDressed_ && !always && newSkin == avatar_->playerSkin && clothes == playerClothes) return;
    isDressed_ = true;
    avatar_->playerSkin = newSkin;
    playerClothes = clothes;
    if (!dressScript_) return;
    dressScript_->DressSkin(dress());
    if (avatar_->weaponGOScript) avatar_->weaponGOScript->DressSkin(newSkin, wearer());
    dressScript_->SetView(avatar_->view3face);
}

void Looks::dressAgain() {
    if (isDressed_) PlayerDressSkin(avatar_->playerSkin, playerClothes, true);
}

// The figure, and what is left of it

void Looks::SetView(bool isThirdPerson) {
    const bool isThere = !avatar_->dead && !avatar_->isHide, shown = isThirdPerson && isThere;
    if (skin) skin->setEnabled(shown);
    if (Ref<BlobShadow> shadow = get<BlobShadow>()) shadow->setEnabled(isThere);
    if (bones) bones->setActive(shown);
    if (avatar_->weaponObjHand) avatar_->weaponObjHand->setActive(isThirdPerson);
    if (dressScript_) dressScript_->SetView(isThirdPerson);
}

void Looks::BecomeDead() {
    if (skin) skin->setEnabled(false);
    if (Ref<BlobShadow> shadow = get<BlobShadow>()) shadow->setEnabled(false);
    if (avatar_->weaponObjHand) avatar_->weaponObjHand->setActive(false);
    object().setLayer(GameLayer::Spectator);
    if (bones) bones->setActive(false);
}

void Looks::leaveCorpse(const PlayerScript* killer, bool headshot) {
    if (!ragdoll) return;
    Object& corpse = corpseOf(ragdoll, *avatar_, bones);
    if (Ref<DressScript> clothes = corpse.get<DressScript>()) clothes->DressSkin(dress());
    corpseHead_ = corpse.findBelow("Rig Head");
    if (headshot && !avatar_->alphaZombie) {
        loseHead(corpse);
        corpseHead_ = {};
    }
    topple(corpse, killer ? killer->transform().position() : std::optional<Vector3>());
    corpse_ = corpse;
}

void Looks::removeCorpse() {
    if (corpse_) destroy(corpse_);
    corpse_ = {};
}

void Looks::keepOutOfView(Vector3 eyes) {
    constexpr float inside = 0.6f, outside = 1.1f, smallest = 0.01f;    // metres; a part of its size
    if (!corpseHead_) return;
    const float distance = glm::distance(eyes, corpseHead_->transform().position());
    corpseHead_->transform().setLocalScale(Vector3(std::max(smallest, clamp01((distance - inside) / (outside - inside)))));
}

// Name, rank and outline

void Looks::ShowName(bool show) {
    if (avatar_->isOwn() || !textGO || !Tess::BCS) return;
    const Battle& battle = *Tess::BCS;
    const int team = avatar_->team;
    const bool isInTeams = battle.gameMode == GameMode::teams, isMate = isInTeams && battle.ps && battle.ps->team == team;
    textGO->setActive(!avatar_->dead && !avatar_->isHide && (show || isMate));
    if (!isInTeams || team < 0 || static_cast<size_t>(team) >= battle.teamColor.size()) return;
    if (Ref<TextMesh> plate = textGO->getBelow<TextMesh>(true)) plate->material()->color = battle.teamColor[team];
}

void Looks::showNameAndRank() {
    if (Ref<TextMesh> plate = textGO ? textGO->getBelow<TextMesh>(true) : nullptr) plate->text = avatar_->playerName;
    const int ranks = static_cast<int>(Tess::RM().RankTex.size());
    if (rankPlane && ranks > 0)
        rankPlane->setMaterial(Tess::RM().ligaMatForRating(std::clamp(avatar_->level, 0, ranks - 1)));
}

// The badges come with the menus' pictures, which may arrive after the avatar.
void Looks::onAssetsLoaded(int) { showNameAndRank(); }

void Looks::showOutline() {
    if (!skin) return;
    auto outlineOf = [](const Asset<Material>& material, Color otherwise) {
        return material ? material->outline : otherwise;
    };
    Color outline{0, 0, 0, 0};
    if (avatar_->wounds->isProtected())
        outline = outlineOf(Tess::GPS ? Tess::GPS->waponRimOutLineMat : nullptr, {1, 1, 1, 1});
    else if (avatar_->super)
        outline = outlineOf(Tess::GPS ? Tess::GPS->superRimOutLineMat : nullptr, {1, 0.75f, 0.2f, 1});
    if (skin->sharedMaterial() ? skin->sharedMaterial()->outline != outline : outline.a > 0)
        skin->material()->outline = outline;
}

}
