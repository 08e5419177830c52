/*
 * Two separate shows of effects. One is an endless routine that fires at random points of a wall;
 * the other is a panel that copies effect templates to a place and switches two lasting effects.
 * The panel's first effect also goes off by itself on a timer.
 */
#include "samples/EffectsShow.h"

#include "engine/base/Random.h"
#include "engine/gui/Gui.h"
#include "engine/scene/World.h"

namespace tess::samples {

void TargetPractice::describe(Describe<TargetPractice>& practice) {
    practice.field("muzzle", &TargetPractice::muzzle)
        .field("wall", &TargetPractice::wall)
        .field("trace", &TargetPractice::trace)
        .field("hit", &TargetPractice::hit)
        .field("hole", &TargetPractice::hole);
}

Routine TargetPractice::shoot() {
    for (int shot = 1;; ++shot) {
        // The point is picked in the wall's own space at z 0, so it stays on the wall however that
        // is turned or scaled.
        Vector3 target = wall->transform().pointToWorld({randomFloat(-0.8f, 0.8f), randomFloat(-0.7f, 0.7f), 0});
        const Vector3 from = muzzle->transform().position();
        for (const auto& system : muzzle->getAllBelow<ParticleSystem>()) system->play();
        copy(hit, target, lookRotation(from - target));
        copy(hole, target, wall->transform().rotation() * rotationAbout(forward, randomFloat(0, 360)));
        trace->setPoint(0, from);
        trace->setPoint(1, target);
        trace->setEnabled(true);
        co_await seconds(0.04f);
        trace->setEnabled(false);
        // Shots come in bursts of five: a long pause follows shots 5, 10, 15 and so on.
        co_await seconds(shot % 5 == 0 ? 1.2f : 0.1f);
    }
}

void EffectsPanel::describe(Describe<EffectsPanel>& panel) {
    panel.field("effects", &EffectsPanel::effects)
        .field("place", &EffectsPanel::place)
        .field("fire", &EffectsPanel::fire)
        .field("jetPack", &EffectsPanel::jetPack)
        .method("Explode", &EffectsPanel::Explode);
}

void EffectsPanel::start() { invokeRepeating("Explode", 1, 6); }

// Needs at least one entry in effects.
void EffectsPanel::Explode() { copy(effects[0], place->transform().position()); }

void EffectsPanel::gui() {
    // One row of 38 for each effect and two for the toggles: three effects give 24 + 190 = 214.
    gui::box({16, 16, 200, 24 + 38.0f * static_cast<float>(effects.size() + 2)});
    gui::Area area({28, 28, 176, 600});
    for (const auto& effect : effects) {
        if (gui::button(effect->name())) copy(effect, place->transform().position(), rotationFromAngles({-90, 0, 0}));
    }
    flies_ = gui::toggle(flies_, "Jet pack");
    jetPack->send("PlayStop", flies_);
    bool burns = gui::toggle(burns_, "Fire");
    // The particles are touched only when the toggle changes, unlike the jet pack, which is told
    // its state on every call.
    if (burns == burns_) return;
    burns_ = burns;
    for (const auto& system : fire->getAllBelow<ParticleSystem>()) {
        if (burns)
            system->play();
        else
            system->stop();
    }
}

}
