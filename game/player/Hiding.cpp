#include "game/player/Hiding.h"

#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/HidePlace.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/referee/delays.h"
#include "game/rules/BattleListener.h"
#include "game/world/WorldHolderScript.h"

#include <utility>

namespace tess {

namespace {

constexpr int outside = -1;

void tellBusy() {
    constexpr float shownFor = 3;    // seconds
    tellBattle(&BattleListener::message, Localize::ui_busy, shownFor);
}

}

void Hiding::describe(Describe<Hiding>& hiding) {
    hiding.method("ExitPlace", &Hiding::ExitPlace).remoteForAll("_Hide", &Hiding::_Hide);
}

void Hiding::created() { avatar_ = get<PlayerScript>(); }

void Hiding::Hide(HidePlace& place) {
    if (avatar_->isHide || avatar_->dead) return;
    if (place.player()) return tellBusy();
    avatar_->view()->call("_Hide", To::all, place.id());
}

void Hiding::ExitPlace() {
    const bool isLocked = hidePlaceScript && hidePlaceScript->lockedExit && !avatar_->dead;
    if (avatar_->isHide && !isLocked) avatar_->view()->call("_Hide", To::all, outside);
}

// Other clients hide their copies when a record shows the avatar at the seat. A changed program could call this anywhere.
void Hiding::_Hide(int id, const CallInfo&) {
    if (id == outside) return leave();
    if (!avatar_->runsHere()) return;
    const Ref<Object> item = Tess::WHS ? Tess::WHS->FindItem(id) : nullptr;
    if (const Ref<HidePlace> place = item ? item->getBelow<HidePlace>() : nullptr) enter(*place);
}

void Hiding::enter(HidePlace& place) {
    avatar_->setAimMode(false);
    avatar_->ChangeWeapon(-1, -2);
    avatar_->isHide = true;
    avatar_->SetView(avatar_->view3face);
    avatar_->object().setLayer(GameLayer::Spectator);
    avatar_->looks->ShowName(false);
    Tess::WHS->hub->ChangeItemState(place.id(), HidePlace::closed);
    hidePlaceScript = place;
    const Transform& seat = place.CameraPOS->transform();
    avatar_->transform().setPose(seat.position(), seat.rotation());
    avatar_->moveDir = Vector3(0);
    avatar_->rotationX = seat.angles().y;
    avatar_->rotationY = 0;
    avatar_->minimumY = place.minimumY;
    avatar_->maximumY = place.maximumY;
    health_ = avatar_->health;
    hiddenAt_ = gameTime();
}

void Hiding::leave() {
    const Vector3 seat = avatar_->runsHere() ? avatar_->transform().position() : avatar_->correctPlayerPos;
    if (const Ref<HidePlace> left = HidePlace::at(seat)) left->clearExit();
    avatar_->isHide = false;
    avatar_->SetView(avatar_->view3face);
    if (!avatar_->dead) avatar_->object().setLayer(avatar_->isOwn() ? GameLayer::ThisPlayer : GameLayer::Player);
    const Ref<HidePlace> place = forgetPlace();
    if (!place) return;
    if (!place->player(avatar_.get())) Tess::WHS->hub->ChangeItemState(place->id(), HidePlace::open);
    if (avatar_->dead) return;
    avatar_->transform().setPose(place->exit().position(), place->exit().rotation());
    avatar_->drawWeapon();
}

Ref<HidePlace> Hiding::forgetPlace() {
    avatar_->minimumY = -90;
    avatar_->maximumY = 90;
    return std::exchange(hidePlaceScript, nullptr);
}

// Two avatars can climb in at the same moment. The one with the higher network id has to leave. Later, nobody else can get in, although
// a changed client may say so.
bool Hiding::isSecond() const {
    const Ref<PlayerScript> other = hidePlaceScript->player(avatar_.get());
    return other && other->onlineId < avatar_->onlineId && !other->hasJumped() &&
           gameTime() < hiddenAt_ + static_cast<float>(delays::roundTrip + other->lateness());
}

void Hiding::update() {
    if (!hidePlaceScript) return;
    if (!avatar_->isHide) {    // the avatar has begun a new life elsewhere
        forgetPlace();
        return;
    }
    avatar_->SecondInChest += frameTime();
    const bool isHit = avatar_->health < std::exchange(health_, avatar_->health);
    if (isHit || avatar_->dead || avatar_->isZombie()) return ExitPlace();
    if (isSecond()) {
        tellBusy();
        return ExitPlace();
    }
    avatar_->rotationX = hidePlaceScript->Clamp(avatar_->rotationX);
    avatar_->transform().setLocalAngles({0, avatar_->rotationX, 0});
    if (!avatar_->isOwn() || hidePlaceScript->lockedExit) return;
    tellBattle(&BattleListener::mayDo, Localize::ui_climbOut, "F");
    if (hiddenAt_ < gameTime() && TessInput::GetKeyDown(Key::F)) ExitPlace();
}

}
