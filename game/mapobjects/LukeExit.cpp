#include "game/mapobjects/LukeExit.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/rules/BattleListener.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/mapItems.h"

#include <utility>

namespace tess {

void LukeExit::describe(Describe<LukeExit>& hatch) {
    hatch.field("cap", &LukeExit::cap)
        .field("glow", &LukeExit::glow)
        .field("state", &LukeExit::state)
        .method("ChangeItemState", &LukeExit::ChangeItemState);
}

void LukeExit::created() { createdAt_ = gameTime(); }

void LukeExit::ChangeItemState(int newState) {
    const bool isNew = std::exchange(state, newState) != newState;
    if (Ref<ItemPropsScript> properties = get<ItemPropsScript>()) properties->state = newState;
    if (newState != open && newState != closed) return;
    if (cap) cap->transform().setLocalAngles({0, 0, newState == open ? 90.f : 0.f});
    if (glow) glow->setActive(newState == open);
    if (newState == closed || !isNew) return;
    if (Tess::ASS4 && !isBeginning(createdAt_)) Tess::PlayClipAtPoint(Tess::ASS4->openLuke, transform().position(), 1, 1);
    constexpr float shownFor = 10;    // seconds
    tellBattle(&BattleListener::message, Localize::hatch_is_open, shownFor);
}

// Somebody may stand on the lid while it opens, so this asks for all who are there.
void LukeExit::triggerStayed(Collider& other) {
    if (state == open && other.object().tag() == "Player") other.object().send("LukeExit");
}

}
