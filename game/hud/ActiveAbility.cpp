/*
 * Runs the button of one card slot in a battle. update() draws the recovery and turns a key press
 * into the same click that a touch makes, and the click runs the onClick handlers. ActiveSkill()
 * starts the card's effects on the player's avatar and moves nextActiveTime, on which both the
 * drawing and the next start depend.
 */
#include "game/hud/ActiveAbility.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/events.h"
#include "game/core/Tess.h"
#include "game/player/CardsReader.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void ActiveAbility::describe(Describe<ActiveAbility>& ability) {
    ability.field("index", &ActiveAbility::index)
        .field("icon", &ActiveAbility::icon)
        .field("fillSprite", &ActiveAbility::fillSprite)
        .field("key", &ActiveAbility::key)
        .field("onClick", &ActiveAbility::onClick)
        .method("OnClick", &ActiveAbility::click)
        .method("ActiveSkill", &ActiveAbility::ActiveSkill)
        .method("OnRestartSkill", &ActiveAbility::OnRestartSkill);
}

const Slot* ActiveAbility::slot() const {
    const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
    // A negative index becomes a huge size_t, so this one comparison refuses it as well.
    return avatar && static_cast<size_t>(index) < avatar->slots.size() ? &avatar->slots[index] : nullptr;
}

void ActiveAbility::OnRestartSkill() { nextActiveTime = gameTime(); }

void ActiveAbility::update() {
    const Slot* card = slot();
    if (!card) return;
    // With a cooldown of 10 seconds and 4 still to go, the fill is 0.6. A card without a cooldown
    // is shown full, which also avoids a division by zero.
    fillSprite->setFill(card->cooldown > 0 ? 1 - (nextActiveTime - gameTime()) / card->cooldown : 1);
    if (key != Key::None && input::pressed(key) && !ui::isTyping()) click();
}

void ActiveAbility::ActiveSkill() {
    const Slot* card = slot();
    if (!card || nextActiveTime > gameTime()) return;
    const Ref<PlayerScript> avatar = Tess::BCS->ps;
    if (avatar->dead || (card->blockAtAir && !avatar->grounded)) return;
    for (const auto* effect : card->activeEffects) {
        // Set inside the loop, so a card without active effects starts no recovery.
        nextActiveTime = gameTime() + card->cooldown;
        avatar->startRoutine(CardsReader::ActiveSkill(effect, *card, avatar));    // at its death this button is hidden
    }
}

}
