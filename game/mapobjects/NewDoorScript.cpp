#include "game/mapobjects/NewDoorScript.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/barriers.h"
#include "game/world/mapItems.h"

#include <utility>

namespace tess {

void NewDoorScript::describe(Describe<NewDoorScript>& door) {
    door.field("clips", &NewDoorScript::clips)
        .field("soundObjects", &NewDoorScript::soundObjects)
        .field("health", &NewDoorScript::health)
        .field("doorsToActive", &NewDoorScript::doorsToActive)
        .field("wreck", &NewDoorScript::wreck)
        .field("spawnPoint", &NewDoorScript::spawnPoint)
        .method("Activate", &NewDoorScript::Activate)
        .method("ChangeItemState", &NewDoorScript::ChangeItemState)
        .method("ApplyDamage", &NewDoorScript::ApplyDamage)
        .method("SystemOpen", &NewDoorScript::SystemOpen)
        .method("SetBlock", &NewDoorScript::SetBlock)
        .method("CloseAndBlock", &NewDoorScript::CloseAndBlock)
        .method("OpenAndBlock", &NewDoorScript::OpenAndBlock);
}

void NewDoorScript::created() {
    properties_ = get<ItemPropsScript>();
    player_ = object().getBelow<ClipPlayer>();
    _health = health;
    createdAt_ = gameTime();
    setEnabled(false);    // until it moves
}

void NewDoorScript::ask(int state) const {
    if (Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->ChangeItemState(properties_->id, state);
}

// Bots use every door in their way. An open leaf in their way isn't shut, or they would never get past it.
void NewDoorScript::Activate(const Ref<Pawn>& user) {
    if (Tess::BCS && Tess::BCS->tutorialGO && !blocked_) Tess::BCS->tutorialGO->send("Hide");
    const int state = properties_->state;
    if (state > shaken || (player_ && player_->isPlaying()) || (user && user->bot && state == open)) return;
    ask(blocked_ ? shaken : state == closed ? open : closed);
}

void NewDoorScript::SystemOpen() { ask(open); }

// A changed client may tell any number, and a door in a state that doesn't exist would stay shut for all players.
void NewDoorScript::ChangeItemState(int state) {
    if (state < closed || state > restored) return;
    if (state == restored) {
        restore();
        state = closed;
    }
    const bool isNew = std::exchange(properties_->state, state) != state;
    if (state == crashed) return crash();
    if (!isNew && state != shaken) return;
    const size_t index = static_cast<size_t>(state);
    if (index < soundObjects.size()) playAt(*this, soundObjects[index], createdAt_);
    if (!player_ || index >= clips.size() || !clips[index]) return;
    player_->play(clips[index]);
    loosen(object());
    setEnabled(true);
}

void NewDoorScript::update() {
    if (!player_->isPlaying() && settle(object())) setEnabled(false);
}

void NewDoorScript::restore() {
    _health = health;
    for (const Ref<Object>& part : doorsToActive) {
        if (part) part->setActive(true);
    }
}

void NewDoorScript::crash() {
    if (wreck && spawnPoint) copy(wreck, spawnPoint->transform().position(), spawnPoint->transform().rotation());
    for (const Ref<Object>& part : doorsToActive) {
        if (part) part->setActive(false);
    }
}

// Zombies break doors, people don't.
void NewDoorScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (health < 0 || properties_->state >= crashed || hit->damage <= 0 || hit->team == 1) return;
    _health -= hit->damage;
    if (_health <= 0) ask(crashed);
}

void NewDoorScript::settleFor(int state) {
    ChangeItemState(state);
    properties_->canActivate = false;
}

}
