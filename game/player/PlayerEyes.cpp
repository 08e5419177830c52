#include "game/player/PlayerEyes.h"

#include "engine/base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/packs.h"
#include "game/player/DressScript.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float blindness = 20;    // seconds of blindness after a flash
constexpr Color waterColor{0, 0.4f, 0.7f, 0.6f};
constexpr float waterDensity = 0.08f;

bool seesPoint(const Camera& camera, Vector3 point) {
    Vector3 place = camera.toViewport(point);
    return place.z > 0 && place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

}

void PlayerEyes::describe(Describe<PlayerEyes>& eyes) { eyes.field("blindUntil", &PlayerEyes::blindUntil_); }

void PlayerEyes::created() {
    avatar_ = get<PlayerScript>();
    const Environment& air = Environment::current();
    air_ = {air.fog, air.fogColor, air.fogDensity};
}

void PlayerEyes::blind(Vector3 flash) {
    if (seesPoint(*avatar_->cameraComp, flash)) blindUntil_ = gameTime() + blindness;
}

// Under water the fog has the colour of the water.
void PlayerEyes::lateUpdate() {
    if (avatar_->dead)
        avatar_->looks->keepOutOfView(avatar_->cameraComp->transform().position());
    else if (avatar_->view3face)
        hideBody();
    if (!Tess::WHS) return;
    const bool was = isUnderwater();
    // The results are seen by another camera.
    const Camera& camera = *avatar_->cameraComp;
    matter_ = camera.isLive() ? Tess::WHS->GetCubePhysType(camera.transform().position()) : CubePhys::air;
    if (was == isUnderwater()) return;
    Environment& air = Environment::current();
    if (isUnderwater()) air_ = {air.fog, air.fogColor, air.fogDensity};
    air.fog = isUnderwater() || air_.fog;
    air.fogColor = isUnderwater() ? waterColor : air_.color;
    air.fogDensity = isUnderwater() ? waterDensity : air_.density;
}

// A wall behind the avatar can push the camera into the head, so the body is hidden then.
void PlayerEyes::hideBody() {
    const Ref<Renderer> skin = avatar_->looks->skin;
    if (!skin) return;
    const bool shown = glm::length(avatar_->cameraComp->transform().localPosition()) > 0.8f;
    if (skin->isEnabled() == shown) return;
    skin->setEnabled(shown);
    if (avatar_->weaponObjHand) avatar_->weaponObjHand->setActive(shown);
    if (Ref<DressScript> dress = get<DressScript>()) dress->SetView(shown);
}

// The colour of two layers that lie on each other.
static Color over(Color above, Color below) {
    const float covered = above.a + below.a * (1 - above.a);
    Color both = lerp(below, above, above.a / covered);
    both.a = covered;
    return both;
}

std::vector<PlayerEyes::Veil> PlayerEyes::veils() const {
    static const Asset<Texture> white = plainTexture({255, 255, 255, 255});
    Ref<AssetsScript3> pack = Tess::ASS3;
    const Asset<Texture> edges = pack && pack->darkness ? pack->darkness : white;
    const Asset<Texture> water = pack && pack->underWaterTex ? pack->underWaterTex : white;
    std::vector<Veil> veils;
    if (isUnderwater()) veils.push_back({water, {waterColor.r, waterColor.g, waterColor.b, 0.35f}});
    if (blindUntil_ > gameTime()) veils.push_back({white, {1, 1, 1, (blindUntil_ - gameTime()) / blindness}});
    // All that tints the edges of the picture does so in one layer, since without a graphics card each layer takes a while.
    Color tint{0, 0, 0, 0};
    auto tinge = [&](Color above) { tint = over(above, tint); };
    if (avatar_->isZombie()) tinge({0, 0.15f, 0, 0.4f});
    const float pain = clamp01(avatar_->wounds->painAlpha);
    if (pain > 0.02f && (avatar_->dead || !avatar_->paused)) tinge({0.8f, 0.03f, 0.03f, 0.6f * pain});
    if (avatar_->ShowFreeze()) tinge({0, 0, 1, 0.2f});
    if (tint.a > 0) veils.push_back({edges, tint});
    return veils;
}

// The view of a dead player

void PlayerEyes::watch() {
    const Controls& controls = avatar_->controls;
    avatar_->rotationX = repeat(transform().angles().y + controls.turn.x, 360);
    avatar_->rotationY = std::clamp(avatar_->rotationY + controls.turn.y, avatar_->minimumY, avatar_->maximumY);
    const bool isLost = followed_ && followed_->presence() == Presence::lost && Tess::BCS->gameMode == GameMode::teams;
    constexpr float fall = 1;    // seconds
    if (controls.fireNow || isLost || (!followed_ && isOut()))
        beginToFollow(FindTeamMateToFollow());
    else if (catcher_ && gameTime() > avatar_->deadTime + fall)
        beginToFollow(catcher_);
    else if (followed_ && followed_->dead)
        followed_ = {};
    Transform& mount = avatar_->cameraComp->object().parent()->transform();
    if (followed_) {
        mount.setLocalRotation(noRotation);
        follow(*followed_);
    } else {
        mount.setLocalAngles({-avatar_->rotationY, 0, 0});
        transform().setLocalAngles({0, avatar_->rotationX, 0});
        avatar_->moveDir = Vector3(0);
    }
}

void PlayerEyes::stopFollowing() {
    followed_ = catcher_ = {};
    fallen_.reset();
}

void PlayerEyes::showCatcher(const Ref<PlayerScript>& zombie) {
    stopFollowing();
    catcher_ = zombie;
}

// With nobody to follow, he looks around where he has fallen.
void PlayerEyes::beginToFollow(Ref<PlayerScript> other) {
    if (!fallen_) fallen_ = transform().position();
    followed_ = other;
    catcher_ = {};
    avatar_->cameraComp->object().send("SetPosition", other ? avatar_->config().thirdPersonOffset : Vector3(0));
    transform().setPosition(other ? other->transform().position() : *fallen_);
}

// A player who has escaped, or has no other life in this round, watches the living.
bool PlayerEyes::isOut() const {
    return avatar_->onlooker || (!rules().teamOfNextLife(*avatar_) && gameTime() > avatar_->nextRespawnTime);
}

void PlayerEyes::follow(const PlayerScript& other) {
    const Vector3 goal = other.transform().position();
    const Quaternion turn = other.transform().rotation();
    if (Vector3 way = goal - transform().position(); glm::length(way) > 1) transform().setPosition(goal - way * 0.9f);
    if (angleDifference(transform().angles().y, other.transform().angles().y) > 30) transform().setRotation(turn);
    const float share = clamp01(frameTime() * avatar_->config().folowSpeed);
    transform().setPose(lerp(transform().position(), goal, share), nlerp(transform().rotation(), turn, share));
}

Ref<PlayerScript> PlayerEyes::FindTeamMateToFollow() const {
    Ref<PlayerScript> found;
    if (!Tess::BCS) return found;
    for (const auto& row : Tess::BCS->playersInfo) {
        const Ref<PlayerScript>& other = row.ps;
        if (!other || other == avatar_ || other == followed_ || other->presence() != Presence::living) continue;
        found = other;
        if (randomFloat(0, 1) > 0.5f) break;
    }
    return found;
}

}
