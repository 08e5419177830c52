/*
 * Drives the scripted events of the tutorial map. A zone checks who entered and calls its virtual
 * reached(), where the subclasses switch objects, run delegates or show a text; doors, texts and
 * kill counters also register methods by name. TutorialWalker works on its own: start() picks one
 * of two coroutines, which steer the same agent over many frames, either along the stops or after
 * the avatar.
 */
#include "game/battle/tutorialMap.h"

#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/battle/TutorialController.h"
#include "game/battle/TutorialPawn.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

#include <algorithm>

namespace tess {

void TutorialZone::describe(Describe<TutorialZone>& zone) { zone.field("once", &TutorialZone::once); }

void TutorialZone::triggerEntered(Collider& other) {
    if (!isEnabled() || other.object().layer() != GameLayer::ThisPlayer) return;
    // Switched off before reached() runs, so a handler that enables the zone again has the last
    // word.
    if (once) setEnabled(false);
    reached();
}

void TutorialActivator::describe(Describe<TutorialActivator>& zone) {
    zone.field("goToActivate", &TutorialActivator::goToActivate)
        .field("goToDisable", &TutorialActivator::goToDisable)
        .field("onTrigger", &TutorialActivator::onTrigger);
}

void TutorialActivator::reached() {
    for (const Ref<Object>& object : goToActivate) {
        if (object) object->setActive(true);
    }
    // Runs after the activation, so an object in both lists ends up inactive.
    for (const Ref<Object>& object : goToDisable) {
        if (object) object->setActive(false);
    }
    onTrigger.run(*this);
}

void TutorialText::describe(Describe<TutorialText>& text) {
    text.field("locale", &TutorialText::locale).method("ShowText", &TutorialText::ShowText);
}

void TutorialText::ShowText() {
    if (TutorialController::instance) TutorialController::instance->say(locale);
}

void TutorialDoor::describe(Describe<TutorialDoor>& door) { door.method("Activate", &TutorialDoor::Activate); }

void TutorialDoor::Activate() {
    if (const Ref<ClipPlayer> leaves = object().getBelow<ClipPlayer>()) leaves->play();
}

void TutorialKill::describe(Describe<TutorialKill>& kill) {
    kill.field("kills", &TutorialKill::kills)
        .field("nnKilledNear", &TutorialKill::nnKilledNear)
        .field("onKilledNear", &TutorialKill::onKilledNear)
        .method("KilledNearPawn", &TutorialKill::KilledNearPawn);
}

void TutorialKill::KilledNearPawn() {
    // A death counts only while TutorialPawn::current is one of the listed figures; other calls
    // leave the count alone.
    if (std::ranges::find(kills, TutorialPawn::current) == kills.end()) return;
    // The test for equality runs the delegates on the one call that fills the count: with 3
    // figures and a start at 0, the third.
    if (++nnKilledNear == std::ssize(kills)) onKilledNear.run(*this);
}

// Walking figures

void TutorialWalker::Stop::describe(Describe<Stop>& stop) {
    stop.field("at", &Stop::at).field("pause", &Stop::pause).field("then", &Stop::then);
}

void TutorialWalker::describe(Describe<TutorialWalker>& walker) {
    walker.field("way", &TutorialWalker::way).field("again", &TutorialWalker::again).field("hunts", &TutorialWalker::hunts);
}

void TutorialWalker::start() {
    agent_ = get<NavigationAgent>();
    // Both routines use agent_ unchecked, so neither starts without an agent that stands on the
    // mesh.
    if (agent_ && agent_->isOnMesh()) startRoutine(hunts ? hunt() : walk());
}

Routine TutorialWalker::walk() {
    constexpr float near = 0.4f;
    do {
        for (size_t i = 0; i < way.size(); ++i) {
            // Read once for each visit, so a stop that moves meanwhile is not followed.
            const Vector3 there = way[i].at->transform().position();
            agent_->setDestination(there);
            while (glm::distance(transform().position(), there) > near) co_await nextFrame();
            way[i].then.run(*this);
            co_await seconds(way[i].pause);
        }
    } while (again);
}

// The tutorial's zombie attacks, but does no damage.
Routine TutorialWalker::hunt() {
    static const Name strikes = "strike", walks = "walk";
    constexpr float glance = 0.25f, pause = 1, reach = 1.7f;
    const Ref<ClipPlayer> figure = get<ClipPlayer>();
    for (;;) {
        // Waiting comes first, so that each continue below still yields instead of spinning within
        // one frame.
        co_await seconds(glance);
        const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
        if (!avatar) continue;
        const Vector3 there = avatar->transform().position(), here = transform().position();
        agent_->setDestination(there);
        if (glm::distance(there, here) > reach) continue;
        transform().setRotation({0, yawOf(there - here), 0});
        if (figure) figure->play(strikes);
        // The hit falls halfway through the pause; with the glance, one attack takes 0.25 + 0.5 +
        // 0.5 = 1.25 seconds.
        co_await seconds(pause / 2);
        avatar->wounds->painAlpha = 0.5f;
        tellBattle(&BattleListener::wasHit, here + up);
        co_await seconds(pause / 2);
        if (figure) figure->play(walks);
    }
}

}
