#include "game/mapobjects/TriggerScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/world/Cell.h"
#include "game/world/WireScript.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/mapItems.h"

namespace tess {

void TriggerScript::describe(Describe<TriggerScript>& trigger) {
    trigger.method("Activate", &TriggerScript::Activate)
        .method("Command_On", &TriggerScript::Command)
        .method("Command_Off", &TriggerScript::Command)
        .method("Command_Toggle", &TriggerScript::Command)
        .method("ChangeItemState", &TriggerScript::ChangeItemState);
}

void TriggerScript::start() {
    createdAt_ = gameTime();
    const Cell cell = cellAt(transform().position());
    std::tie(x, y, z) = std::tie(cell.x, cell.y, cell.z);
    for (const Ref<WireScript>& wire : object().getAllBelow<WireScript>()) wires.push_back(wire);
}

bool TriggerScript::firesFor(const Ref<Pawn>& user, Condition how) const {
    return (condActivate & how) && user && user->isOwn() && !user->dead;
}

void TriggerScript::triggerStayed(Collider& other) {
    if (const Ref<Pawn> pawn = other.object().root().get<Pawn>(); firesFor(pawn, near)) TriggerToggleLocal(pawn);
}

// Bots use everything in their way, but a trigger fires for players only.
void TriggerScript::Activate(const Ref<Pawn>& user) {
    if (firesFor(user, press)) TriggerToggleLocal(user);
}

void TriggerScript::TriggerToggleLocal(const Ref<Pawn>& user) {
    constexpr float pause = 0.5f;    // seconds between two firings
    if (gameTime() < lastToggleTime_ + pause) return;
    const bool isVisit = gameTime() > lastToggleTime_ + 2 * pause;    // an avatar that stays fires again and again
    lastToggleTime_ = gameTime();
    if (user) lastGOInTrigger_ = user;
    if (triggerType == TriggerType::exit) reachExit(user);

    const Ref<ItemPropsScript> properties = get<ItemPropsScript>();
    const int announced = announcedState();
    const bool isNews = isVisit || (condActivate & press) || !properties || properties->state != announced;
    if (isNews && properties && Tess::WHS && Tess::WHS->hub)
        Tess::WHS->hub->ChangeItemState(properties->id, announced);
    else if (isNews)
        ChangeItemState(announced);
    for (const Ref<WireScript>& wire : wires) startRoutine(play(wire));
}

int TriggerScript::announcedState() const {
    switch (triggerType) {
    case TriggerType::on_off:
    case TriggerType::period: return 1 - state;
    case TriggerType::on:
    case TriggerType::onByTime: return 1;
    case TriggerType::off: return 0;
    default: return state;
    }
}

void TriggerScript::ChangeItemState(int shown) {
    if (Ref<ItemPropsScript> properties = get<ItemPropsScript>()) properties->state = shown;
    object().sendDown("SetState", shown);
    if (Ref<AudioSource> sound = get<AudioSource>(); sound && !isBeginning(createdAt_)) sound->play();
}

void TriggerScript::reachExit(const Ref<Pawn>& user) const {
    constexpr float shownFor = 4;    // seconds
    if (Tess::BCS && Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    if (user) rules().exitReached(*user);
    tellBattle(&BattleListener::messageOf, BattleListener::green, Localize::trig_mission_exit, shownFor);
}

Routine TriggerScript::play(Ref<WireScript> wire) {
    constexpr float fifth = 0.2f;
    co_await seconds(wire->delay * fifth);
    if (!wire) co_return;
    if (wire->targetType == TriggerTargetType::coords) {
        if (triggerType == TriggerType::teleport && lastGOInTrigger_)
            lastGOInTrigger_->object().send("Teleport", wire->targetCube);
        co_return;
    }
    if (!wire->targetObj) co_return;
    if (triggerType == TriggerType::on_off) wire->targetObj->send("Command_Toggle");
    if (triggerType == TriggerType::on) wire->targetObj->send("Command_On");
    if (triggerType == TriggerType::off) wire->targetObj->send("Command_Off");
}

}
