#include "game/player/Terror.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/HideConfigObject.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

constexpr float messageShown = 3;    // seconds
constexpr float breast = 1.2f;       // metres

}

void Terror::describe(Describe<Terror>& terror) {
    terror.field("heartBeat", &Terror::heartBeat)
        .field("breath", &Terror::breath)
        .field("panic", &Terror::panic_)
        .remote("_NotifyAbility", &Terror::_NotifyAbility, From::anyone);
}

void Terror::created() { avatar_ = get<PlayerScript>(); }

void Terror::update() {
    const Asset<HideConfigObject> config =
        rules().traits().isHunt ? Tess::BCS->getGameTypeConfig().as<HideConfigObject>() : nullptr;
    if (!config || !avatar_->runsHere()) return;
    PanicManagement(*config);
    if (!avatar_->isOwn()) return;
    beat();
    sense();
}

void Terror::PanicManagement(const HideConfigObject& config) {
    if (avatar_->dead || avatar_->isZombie() || avatar_->team != 1) {
        panic_ = 0;
        avatar_->showPanic = false;
        return;
    }
    float change = 0;
    if (Tess::BCS->count().living[0] > 0) {
        change = avatar_->isHide ? config.panicSpeedIsHide : config.panicSpeed;
        if (panic_ >= 1 && !std::exchange(avatar_->showPanic, true) && avatar_->isOwn())
            tellBattle(&BattleListener::message, Localize::theyfoundyou, messageShown);
    }
    if (avatar_->showPanic) change -= config.panicSpeedDown;
    panic_ = clamp01(panic_ + change * frameTime());
    avatar_->showPanic &= panic_ > 0;
}

// The heart

Ref<AudioSource> Terror::play(Ref<AudioSource> source, const Asset<AudioClip>& clip, Object& object) {
    if (!source) {
        source = object.add<AudioSource>();
        source->spatial = false;
        source->loop = true;
    }
    if (!source->isPlaying()) source->play(clip);
    return source;
}

void Terror::beat() {
    constexpr float calm = 0.01f;
    if (panic_ <= calm) {
        for (const Ref<AudioSource>& source : {heart_, lungs_}) {
            if (source) source->stop();
        }
        return;
    }
    heart_ = play(heart_, heartBeat, object());
    heart_->volume = avatar_->showPanic ? 0.5f : panic_ * 0.5f;
    heart_->pitch = avatar_->showPanic ? 2 : avatar_->config().heartBeatPitch * panic_ + 1;
    lungs_ = play(lungs_, breath, object());
    lungs_->volume = std::max(0.f, panic_ - 0.4f);
}

// The hunt

void Terror::sense() {
    std::vector<Vector3> prey;
    if (avatar_->isZombie() && !avatar_->dead) {
        for (const PlayerInfo& row : Tess::BCS->playersInfo) {
            const bool isFound =
                row.ps && row.ps->showPanic && !row.ps->isZombie() && row.ps->presence() == Presence::living;
            if (isFound) prey.push_back(row.ps->transform().position() + up * breast);
        }
        if (const Ref<PlayerScript> nearest = avatar_->controls.lookPlayers ? findNearestPlayer() : nullptr) {
            prey = {nearest->transform().position() + up * breast};
            if (gameTime() >= nextWarning_) {
                nextWarning_ = gameTime() + messageShown;
                nearest->view()->call("_NotifyAbility", nearest->view()->player());
            }
        }
    }
    if (prey.empty() && !marks_) return;    // don't clear marks that this avatar hasn't set
    marks_ = !prey.empty();
    tellBattle(&BattleListener::placesMarked, prey);
}

// A hidden avatar is found from near only.
Ref<PlayerScript> Terror::findNearestPlayer() const {
    constexpr float reachOfHidden = 15;
    Ref<PlayerScript> nearest;
    float least = std::numeric_limits<float>::max();
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || !row.ps->showPanic || row.ps->isZombie() || row.ps->presence() != Presence::living) continue;
        const float distance = glm::distance(row.ps->transform().position(), transform().position());
        if (distance >= least || (row.ps->isHide && distance > reachOfHidden)) continue;
        nearest = row.ps;
        least = distance;
    }
    return nearest;
}

void Terror::_NotifyAbility(const CallInfo&) {
    if (!avatar_->isOwn() || gameTime() < nextWarning_) return;
    nextWarning_ = gameTime() + messageShown;
    tellBattle(&BattleListener::message, Localize::theyfoundyou, messageShown);
}

}
