#include "game/battle/TutorialPawn.h"

#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

void TutorialPawn::describe(Describe<TutorialPawn>& pawn) {
    pawn.field("Team", &TutorialPawn::Team)
        .field("health", &TutorialPawn::health)
        .field("onKilled", &TutorialPawn::onKilled)
        .method("ApplyDamage", &TutorialPawn::ApplyDamage);
}

void TutorialPawn::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (dead) return;
    if (bloodType == 0)
        PlayerBlood(hit->damagePos, hit->damageDir, hit->weaponType);
    else if (Tess::WHS)
        Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
    if (hit->attacker && hit->damage > 0) hit->attacker->DamageOther(*this);
    health -= hit->damage;
    if (health > 0) return;
    dead = true;
    tellEnd();
    fall();
}

void TutorialPawn::tellEnd() { runAsCurrent(current, *this, onKilled); }

void TutorialPawn::fall() {
    if (bloodType == 0 && Tess::ASS3 && Tess::ASS3->bloodGibs) copy(Tess::ASS3->bloodGibs, transform().position());
    destroy(object());
}

// Switching the pawn off counts as its end; unloading the scene doesn't.
void TutorialPawn::disabled() {
    if (!dead && !object().isSwitchedOn()) tellEnd();
}

void TutorialHidePlacePawn::describe(Describe<TutorialHidePlacePawn>& pawn) {
    pawn.field("animation", &TutorialHidePlacePawn::animation)
        .method("ChangeItemState", &TutorialHidePlacePawn::ChangeItemState);
}

void TutorialHidePlacePawn::fall() {
    constexpr int open = 1;
    if (Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->ChangeItemState(get<ItemPropsScript>()->id, open);
}

void TutorialHidePlacePawn::ChangeItemState(int state) {
    static const Name opens = "open", closes = "close";
    get<ItemPropsScript>()->state = state;
    if (animation) animation->play(state == 1 ? opens : closes);
}

}
