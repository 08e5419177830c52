#include "game/battle/TutorialRules.h"

#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void TutorialRules::describe(Describe<TutorialRules>&) {}

void TutorialRules::BeginGame() {
    constexpr int people = 1;
    if (Tess::BCS->ps) Tess::BCS->ps->SetTeam(people, false);
}

SpawnPlace TutorialRules::placeFor(int team) const {
    const Ref<Object> first = world().firstTagged("Respawn");
    if (!first) return GameTypeControllerBase::placeFor(team);
    return {first->transform().position(), first->transform().rotation()};
}

}
